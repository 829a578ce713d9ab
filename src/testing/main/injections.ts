/*
 * Parses a source file without running it, and tells for each top-level declaration which imported
 * or top-level names it uses and which of them it injects. readDeclarations first maps the file's
 * imports and its own declarations by name, then walks the syntax tree of each declaration and
 * turns the names it meets into keys through these maps. A name in neither map, such as one from a
 * library, is left out.
 */
import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { parseAst } from "vite";

/** A top-level declaration: `/src/core/timers/contracts.ts#delayInjectionToken` */
export type DeclarationKey = `${string}#${string}`;

export type Injection = {
  readonly from: DeclarationKey;
  /** `["openTab"]` for `di.inject(podLogsTab.openTab)` */
  readonly fields: readonly string[];
};

/** A declaration by what stands in its code. */
export type Declaration = {
  /**
   * A set, so a name used twice counts once, while injections has an entry for each call.
   */
  readonly references: ReadonlySet<DeclarationKey>;
  readonly injections: readonly Injection[];
};

type Node = { readonly type: string; readonly [field: string]: unknown };

/**
 * False for null, strings and numbers, so the walk can hand over whatever a field of a node holds.
 */
const isNode = (value: unknown): value is Node =>
  typeof (value as Node | null | undefined)?.type === "string";

const nameOf = (node: unknown) => (node as { readonly name: string }).name;

/** The file that an import leads to, unless it is a library's. */
const resolveImport = (file: string, source: string) => {
  // "#core/timers/contracts.ts" becomes "/src/core/timers/contracts.ts", and "./b.ts" in
  // "/src/a/c.ts" becomes "/src/a/b.ts", so both ways to import a file lead to the same key.
  if (source.startsWith("#")) {
    return `/src/${source.slice(1)}`;
  }

  return source.startsWith(".") ? join(dirname(file), source) : undefined;
};

const getImports = (file: string, body: readonly Node[]) =>
  new Map(
    body
      .filter(({ type, importKind }) => type === "ImportDeclaration" && importKind !== "type")
      .flatMap(({ source, specifiers }) => {
        const path = resolveImport(file, (source as { readonly value: string }).value);

        return path
          ? (specifiers as readonly Node[]).map(({ type, local, imported }) => {
              // The key has the exported name, the map the local one: `import { a as b }` leads
              // from b to "#a". Default and namespace imports have no such name and get "*".
              const name = type === "ImportSpecifier" ? nameOf(imported) : "*";

              return [nameOf(local), `${path}#${name}`] as const;
            })
          : [];
      }),
  );

const getTopLevel = (body: readonly Node[]) =>
  new Map(
    body
      .map((node) => (node.type === "ExportNamedDeclaration" ? node.declaration : node))
      .filter(isNode)
      .flatMap((node): readonly (readonly [string, Node])[] => {
        // Functions, classes and types carry their name in id. Imports have none and drop out
        // here.
        if (node.type !== "VariableDeclaration") {
          return isNode(node.id) ? [[nameOf(node.id), node]] : [];
        }

        return (node.declarations as readonly Node[]).flatMap((declarator) => {
          const id = declarator.id as Node;
          // In `const { a, b: c } = make()` both a and c are names of the same declarator, so each
          // gets all that stands in it.
          const names =
            id.type === "Identifier" ? [id] : ((id.properties ?? id.elements) as readonly Node[]);

          return names.map((each) => [nameOf(each.value ?? each), declarator] as const);
        });
      }),
  );

/** `podLogsTab.openTab` is `["podLogsTab", "openTab"]`. Nothing for what is known only at run time. */
const readPath = (node: unknown): readonly string[] | undefined => {
  if (!isNode(node)) {
    return undefined;
  }

  if (node.type === "Identifier") {
    return [nameOf(node)];
  }

  // `tabs[name]` or `getTabs().first` has no path, because one unreadable part makes the whole
  // undefined.
  const owner = node.type === "MemberExpression" && !node.computed && readPath(node.object);

  return owner ? [...owner, nameOf(node.property)] : undefined;
};

/**
 * Matches the whole name, with a free ending only after useInject. A call of injectMany therefore
 * adds a reference, but no injection.
 */
const injecting = /^(?:useInject\w*|inject|inject2|injectFactory)$/;

/** Reads what each declaration of a source file refers to and injects. */
export const readDeclarations = (file: string): ReadonlyMap<DeclarationKey, Declaration> => {
  const lang = file.endsWith("x") ? "tsx" : "ts";
  // Keys start with "/src", and the dot before them makes the path relative to the working folder,
  // which has to be the one that contains src.
  const { body } = parseAst(readFileSync(`.${file}`, "utf8"), { lang }) as unknown as {
    readonly body: readonly Node[];
  };
  const imports = getImports(file, body);
  const topLevel = getTopLevel(body);
  const toKey = (name: string): DeclarationKey | undefined =>
    imports.get(name) ?? (topLevel.has(name) ? `${file}#${name}` : undefined);

  const read = (declaration: Node): Declaration => {
    const references = new Set<DeclarationKey>();
    const injections: Injection[] = [];

    const visit = (node: unknown): void => {
      // Type annotations and interfaces are skipped with all that is in them. A node such as
      // TSAsExpression doesn't match and is walked for the value it wraps.
      if (Array.isArray(node)) {
        node.forEach(visit);
      } else if (isNode(node) && !/^TS(?:Type|Interface)/.test(node.type)) {
        if (node.type === "Identifier" || node.type === "JSXIdentifier") {
          const key = toKey(nameOf(node));
          key && references.add(key);
        }

        if (node.type === "CallExpression") {
          // `di.inject(podLogsTab.openTab)` gives the call "inject", the name "podLogsTab" and the
          // fields ["openTab"]. Without a readable first argument the name is empty, and no key is
          // found.
          const call = readPath(node.callee)?.at(-1) ?? "";
          const [name = "", ...fields] = readPath((node.arguments as readonly unknown[])[0]) ?? [];
          const from = toKey(name);

          if (from && injecting.test(call)) {
            injections.push({ from, fields });
          }
        }

        // The names of fields are no references.
        const { property, key, ...parts } = node;
        Object.values(parts).forEach(visit);
        // In `a[b]` the b is an expression rather than a field's name, so it is visited after all.
        (node.computed || node.shorthand) && [property, key].forEach(visit);
      }
    };

    // The walk meets the declared name too, so a constant is among its own references.
    visit(declaration);

    return { references, injections };
  };

  return new Map(
    Array.from(topLevel, ([name, declaration]) => [`${file}#${name}` as const, read(declaration)]),
  );
};
