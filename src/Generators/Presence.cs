using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Tessarn.Generators;

/// <summary>
/// In a battle record "0" and "not sent" are two things. Writes the body of each partial property,
/// with the members that tell them apart.
/// </summary>
[Generator]
public sealed class Presence : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // The finished text is what the compiler compares: a record that hasn't changed is not written again.
        var records = context.SyntaxProvider.ForAttributeWithMetadataName("ProtoBuf.ProtoContractAttribute",
            static (node, _) => node is ClassDeclarationSyntax,
            static (record, _) => (record.TargetSymbol.Name, Source: Record((INamedTypeSymbol)record.TargetSymbol)));
        context.RegisterSourceOutput(records.Where(static record => record.Source != ""), static (output, record) => output.AddSource(record.Name + ".g.cs", record.Source));
    }

    static string Record(INamedTypeSymbol record)
    {
        var members = new StringBuilder();
        foreach (var property in record.GetMembers().OfType<IPropertySymbol>())
            if (property is { IsPartialDefinition: true, PartialImplementationPart: null })
                members.Append(IsRequired(property) ? Required(property) : Optional(property));
        return members.Length == 0 ? "" : $$"""
            #nullable enable
            namespace {{record.ContainingNamespace.ToDisplayString()}};

            partial class {{record.Name}}
            {
            {{members}}}

            """;
    }

    static bool IsRequired(IPropertySymbol property)
        => property.GetAttributes().SelectMany(static attribute => attribute.NamedArguments).Any(static argument => argument is { Key: "IsRequired", Value.Value: true });

    static string Optional(IPropertySymbol property)
    {
        var (type, name) = (property.Type.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat), property.Name);
        var absent = property.Type.SpecialType == SpecialType.System_String ? "\"\"" : $"default({type})";
        var assigned = property.Type.TypeKind == TypeKind.Enum ? "Known(value)" : "value";
        return $$"""
                {{type}}? _{{name}};
                public partial {{type}} {{name}} { get => _{{name}} ?? {{absent}}; set => _{{name}} = {{assigned}}; }
                public bool {{name}}Specified { get => _{{name}} != null; set => _{{name}} = value ? this.{{name}} : null; }
                public bool ShouldSerialize{{name}}() => _{{name}} != null;
                public void Reset{{name}}() => _{{name}} = null;

            """;
    }

    /// <summary>A text that must be sent has no presence to ask for: one that nobody has set is left out all the same.</summary>
    static string Required(IPropertySymbol property)
    {
        var name = property.Name;
        return $$"""
                string? _{{name}};
                public partial string {{name}} { get => _{{name}} ?? ""; set => _{{name}} = value; }
                internal bool ShouldSerialize{{name}}() => _{{name}} != null;

            """;
    }
}
