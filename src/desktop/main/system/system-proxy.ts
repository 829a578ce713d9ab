import { runProgram } from "./run-program.ts";

export type ProxyServer = { readonly host: string; readonly port: number };

type ProxyLogin = { readonly username: string; readonly password: string };

export type SystemProxy =
  | { readonly kind: "direct" }
  /** The address of the script that chooses the proxy; empty when the network is to tell it. */
  | { readonly kind: "automatic"; readonly address: string }
  | {
      readonly kind: "manual";
      readonly http: ProxyServer | undefined;
      readonly https: ProxyServer | undefined;
      readonly socks: ProxyServer | undefined;
      /** For the HTTP and HTTPS proxies. */
      readonly login: ProxyLogin | undefined;
      readonly ignoredHosts: readonly string[];
    };

/** The texts within a value as GNOME prints it: `'one'` or `['one', "it's"]`. */
const textsIn = (value = "") =>
  [...value.matchAll(/(['"])((?:\\.|(?!\1).)*)\1/g)].map(([, , text = ""]) =>
    text.replace(/\\(.)/g, "$1"),
  );

const root = "org.gnome.system.proxy";

const parseSettings = (lines: string): SystemProxy => {
  const settings = new Map(
    [...lines.matchAll(/^(\S+ \S+) (.*)$/gm)].map(([, name = "", value = ""]) => [name, value]),
  );
  const textOf = (name: string) => textsIn(settings.get(name))[0] ?? "";

  const serverOf = (kind: string): ProxyServer | undefined => {
    const host = textOf(`${root}.${kind} host`);
    const port = Number(settings.get(`${root}.${kind} port`));

    return host && port ? { host, port } : undefined;
  };

  const login: ProxyLogin | undefined =
    settings.get(`${root}.http use-authentication`) === "true"
      ? {
          username: textOf(`${root}.http authentication-user`),
          password: textOf(`${root}.http authentication-password`),
        }
      : undefined;

  switch (textOf(`${root} mode`)) {
    case "auto":
      return { kind: "automatic", address: textOf(`${root} autoconfig-url`) };
    case "manual":
      return {
        kind: "manual",
        http: serverOf("http"),
        https: serverOf("https"),
        socks: serverOf("socks"),
        login,
        ignoredHosts: textsIn(settings.get(`${root} ignore-hosts`)),
      };
    default:
      return { kind: "direct" };
  }
};

/** The proxy the user chose for the desktop. Undefined when the system has no such setting. */
export const readSystemProxy = async (
  environment = process.env,
): Promise<SystemProxy | undefined> => {
  const query = ["list-recursively", root];
  const lines = await runProgram("gsettings", query, { environment });

  return lines === undefined ? undefined : parseSettings(lines);
};
