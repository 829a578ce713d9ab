/** How a registry wants to be convinced: `Bearer realm="https://auth.corp/token",service="reg.corp"`. */
export type Challenge = {
  /** In lower case. */
  readonly scheme: string;
  readonly realm?: string | undefined;
  /** What a token is asked for with, besides the scope. */
  readonly parameters: Readonly<Record<string, string>>;
};

export const parseChallenge = (header: string | null): Challenge | undefined => {
  const [, scheme, rest = ""] = /^\s*([\w-]+)\s*(.*)$/s.exec(header ?? "") ?? [];

  if (!scheme) {
    return undefined;
  }

  const given = Object.fromEntries(
    Array.from(
      rest.matchAll(/([\w-]+)\s*=\s*(?:"((?:[^"\\]|\\.)*)"|([^\s,"]+))/g),
      ([, name = "", quoted, plain]) => [
        name.toLowerCase(),
        quoted?.replace(/\\(.)/g, "$1") ?? plain ?? "",
      ],
    ),
  );
  // Some registries put a placeholder there, which would give a token for nothing.
  const { realm, scope: _, ...parameters } = given;

  return { scheme: scheme.toLowerCase(), realm, parameters };
};
