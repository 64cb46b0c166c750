using System.Reflection;
using System.Reflection.Emit;

namespace Tessarn.Tests.Rooms;

/// <summary>Which types a type speaks of, in its members and in their code.</summary>
/// <remarks>A constant's value stands in the code without its owner: that one isn't seen.</remarks>
static class References
{
    const BindingFlags Own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    static readonly Dictionary<short, OpCode> codes =
        typeof(OpCodes).GetFields().Select(static field => (OpCode)field.GetValue(null)!).ToDictionary(static code => code.Value);

    public static HashSet<Type> Of(Type type)
    {
        var found = new HashSet<Type>();
        Add(type.BaseType);
        foreach (var contract in type.GetInterfaces()) Add(contract);
        foreach (var field in type.GetFields(Own)) Add(field.FieldType);
        foreach (var method in type.GetMethods(Own))
        {
            Add(method.ReturnType);
            AddCode(method);
        }
        foreach (var constructor in type.GetConstructors(Own)) AddCode(constructor);
        return found;

        void Add(Type? it)
        {
            if (it == null || it.IsGenericParameter) return;
            found.Add(it);
            Add(it.GetElementType());
            foreach (var argument in it.GetGenericArguments()) Add(argument);
        }

        void AddCode(MethodBase method)
        {
            foreach (var parameter in method.GetParameters()) Add(parameter.ParameterType);
            if (method.GetMethodBody() is not { } body) return;
            foreach (var local in body.LocalVariables) Add(local.LocalType);
            var (typeArguments, methodArguments) = (type.GetGenericArguments(), method.IsGenericMethod ? method.GetGenericArguments() : []);
            foreach (var token in Tokens(body.GetILAsByteArray()!))
            {
                var member = method.Module.ResolveMember(token, typeArguments, methodArguments);
                Add(member as Type ?? member!.DeclaringType);
                if (member is MethodInfo { IsGenericMethod: true } made) foreach (var argument in made.GetGenericArguments()) Add(argument);
            }
        }
    }

    /// <summary>What the instructions name: types, fields and methods.</summary>
    static IEnumerable<int> Tokens(byte[] code)
    {
        for (var at = 0; at < code.Length;)
        {
            var operation = codes[code[at] == 0xFE ? (short)(0xFE00 | code[at + 1]) : code[at]];
            at += operation.Size;
            var kind = operation.OperandType;
            if (kind is OperandType.InlineField or OperandType.InlineMethod or OperandType.InlineTok or OperandType.InlineType)
                yield return BitConverter.ToInt32(code, at);
            at += kind switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }
}
