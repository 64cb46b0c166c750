global using Tessarn.Shared.Account;
global using Tessarn.Shared.Base;
global using Tessarn.Shared.Tables;
