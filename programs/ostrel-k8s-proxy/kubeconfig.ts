/*
 * Turns one context of a kubeconfig into a flat set of values, and keeps those up to date while
 * the files behind them change. `readContext` looks up the context, then the cluster and user that
 * it names, loads the files that they point to, and returns the values with the paths it has read.
 * `followContext` compares the state of these paths to decide whether to read again, and goes on
 * with the last good values when a later check fails. `readOidcProviders` takes another way: it
 * goes through all users and reads the kubeconfig alone.
 */
import { readFile, stat } from "node:fs/promises";
import { dirname, resolve } from "node:path";
import { parse } from "yaml";
import { isDefined } from "#core/utilities/values/defined.ts";

export type ExecPlugin = {
  readonly apiVersion: string;
  readonly command: string;
  /**
   * A key without a value in YAML is `null`, not missing, so whoever uses this has to handle both.
   */
  readonly args?: readonly string[] | null;
  readonly env?: readonly { readonly name: string; readonly value: string }[] | null;
  readonly installHint?: string;
  readonly provideClusterInfo?: boolean;
  readonly interactiveMode?: "Never" | "IfAvailable" | "Always";
};

/** Who has logged the user in by OpenID Connect, and gives newer tokens. */
export type OidcProvider = {
  /** That of the user in the kubeconfig. */
  readonly userName: string;
  readonly issuer: string | undefined;
  readonly clientId: string | undefined;
  readonly clientSecret: string | undefined;
  readonly idToken: string | undefined;
  readonly refreshToken: string | undefined;
  readonly authorities: string | undefined;
};

/** All that a context says of its cluster and user, with the content of the files that it names. */
export type Context = {
  readonly server: string;
  readonly proxy: string | undefined;
  readonly serverName: string | undefined;
  readonly isUnverified: boolean;
  /**
   * Already decoded, whether it came as inline base64 or from a file; `describeCluster` encodes it
   * again for plugins.
   */
  readonly authorities: string | undefined;
  readonly certificate: string | undefined;
  readonly key: string | undefined;
  readonly token: string | undefined;
  readonly username: string | undefined;
  readonly password: string | undefined;
  readonly impersonated: Readonly<Record<string, string | string[]>>;
  readonly exec: ExecPlugin | undefined;
  /** What the cluster has for plugins. */
  readonly execConfig: unknown;
  readonly oidc: OidcProvider | undefined;
};

/**
 * The content sits under a key named after its kind: `Entry<"user", UserContent>` is `{ name,
 * user?: UserContent }`.
 */
type Entry<Kind extends string, Content> = {
  readonly name: string;
} & { readonly [Name in Kind]?: Content };

type ClusterContent = {
  readonly server?: string;
  readonly "certificate-authority"?: string;
  readonly "certificate-authority-data"?: string;
  readonly "insecure-skip-tls-verify"?: boolean;
  readonly "tls-server-name"?: string;
  readonly "proxy-url"?: string;
  readonly extensions?: readonly { readonly name?: string; readonly extension?: unknown }[];
};

type UserContent = {
  readonly "client-certificate"?: string;
  readonly "client-certificate-data"?: string;
  readonly "client-key"?: string;
  readonly "client-key-data"?: string;
  readonly token?: string;
  readonly tokenFile?: string;
  readonly username?: string;
  readonly password?: string;
  readonly as?: string;
  readonly "as-uid"?: string;
  readonly "as-groups"?: string[];
  readonly "as-user-extra"?: Readonly<Record<string, string[]>>;
  readonly exec?: ExecPlugin;
  readonly "auth-provider"?: {
    readonly name?: string;
    readonly config?: Readonly<Record<string, string>>;
  };
};

type Kubeconfig = {
  readonly clusters?: readonly Entry<"cluster", ClusterContent>[];
  readonly users?: readonly Entry<"user", UserContent>[];
  readonly contexts?: readonly Entry<
    "context",
    { readonly cluster?: string; readonly user?: string }
  >[];
};

const isNamed =
  (wanted: string | undefined) =>
  (entry: { readonly name?: string } | null): boolean =>
    entry?.name === wanted;

/** Gives the context, and the files whose change may change it. */
export const readContext = async (kubeconfig: string, contextName: string) => {
  // Grows with each file that `read` opens, so it is complete only once all values have been
  // awaited.
  const files = [kubeconfig];

  const read = async (path: string) => {
    // Relative paths count from the folder of the kubeconfig, not the working directory:
    // `certs/ca.pem` in `/home/me/.kube/config` is `/home/me/.kube/certs/ca.pem`. An absolute path
    // stays as it is.
    const file = resolve(dirname(kubeconfig), path);
    files.push(file);

    return (await readFile(file, "utf8")).trim();
  };

  const readPart = async (data: string | undefined, path: string | undefined) => {
    // Inline data wins over a path, and the file is then neither read nor followed. Empty data
    // counts as none.
    if (data) {
      return Buffer.from(data, "base64").toString();
    }

    return path ? read(path) : undefined;
  };

  // An empty file parses to `null`, which the optional chaining below carries on to the error
  // about the missing server.
  const config = parse(await readFile(kubeconfig, "utf8")) as Kubeconfig | null;
  const context = config?.contexts?.find(isNamed(contextName))?.context;
  const cluster = config?.clusters?.find(isNamed(context?.cluster))?.cluster;
  // A context without a known user is no error; it just ends up without credentials.
  const user = config?.users?.find(isNamed(context?.user))?.user ?? {};

  if (!cluster?.server) {
    throw new Error(`The kubeconfig names no server for the context "${contextName}"`);
  }

  const values: Context = {
    server: cluster.server,
    proxy: cluster["proxy-url"],
    serverName: cluster["tls-server-name"],
    isUnverified: cluster["insecure-skip-tls-verify"] ?? false,
    authorities: await readPart(
      cluster["certificate-authority-data"],
      cluster["certificate-authority"],
    ),
    certificate: await readPart(user["client-certificate-data"], user["client-certificate"]),
    key: await readPart(user["client-key-data"], user["client-key"]),
    // As kubectl does: what the file holds is newer.
    token: user.tokenFile ? await read(user.tokenFile) : user.token,
    username: user.username,
    password: user.password,
    impersonated: getImpersonation(user),
    exec: user.exec,
    execConfig: cluster.extensions?.find(isNamed("client.authentication.k8s.io/exec"))?.extension,
    oidc: await getOidcProvider(context?.user ?? "", user["auth-provider"], readPart),
  };

  return { values, files };
};

/**
 * The caller decides by `readPart` what happens to the authorities: `readContext` loads them and
 * notes the file, while `readOidcProviders` passes a function that gives `undefined`, even for
 * inline data.
 */
const getOidcProvider = async (
  userName: string,
  provider: UserContent["auth-provider"],
  readPart: (data: string | undefined, path: string | undefined) => Promise<string | undefined>,
): Promise<OidcProvider | undefined> => {
  const { name, config = {} } = provider ?? {};

  return name === "oidc"
    ? {
        userName,
        issuer: config["idp-issuer-url"],
        clientId: config["client-id"],
        clientSecret: config["client-secret"],
        idToken: config["id-token"],
        refreshToken: config["refresh-token"],
        authorities: await readPart(
          config["idp-certificate-authority-data"],
          config["idp-certificate-authority"],
        ),
      }
    : undefined;
};

/** The logins by OpenID Connect of all users in a kubeconfig, without the files that they name. */
export const readOidcProviders = async (kubeconfig: string): Promise<readonly OidcProvider[]> => {
  const { users } = (parse(await readFile(kubeconfig, "utf8")) ?? {}) as Kubeconfig;
  const providers = (users ?? []).map(({ name, user }) =>
    getOidcProvider(name, user?.["auth-provider"], async () => undefined),
  );

  return (await Promise.all(providers)).filter(isDefined);
};

/** Node.js writes a byte for each letter. */
const toUtf8 = (text: string) => Buffer.from(text).toString("latin1");

const getImpersonation = (user: UserContent) => {
  const headers: Record<string, string | string[]> = {};
  const extra = Object.entries(user["as-user-extra"] ?? {});

  if (user.as) {
    // Without this, a letter beyond Latin-1 could not go into a header. "é" becomes two letters
    // with the codes C3 and A9, which are its two bytes in UTF-8.
    headers["impersonate-user"] = toUtf8(user.as);
  }
  if (user["as-uid"]) {
    headers["impersonate-uid"] = toUtf8(user["as-uid"]);
  }
  // An array makes Node.js send one header line for each group; an empty list sends none.
  if (user["as-groups"]?.length) {
    headers["impersonate-group"] = user["as-groups"].map(toUtf8);
  }
  for (const [name, values] of extra) {
    // The name becomes part of a header's name, where a slash is not allowed: `Example.com/Team`
    // gives `impersonate-extra-example.com%2Fteam`.
    headers[`impersonate-extra-${encodeURIComponent(name.toLowerCase())}`] = values.map(toUtf8);
  }

  return headers;
};

/** How long the files are taken for unchanged. */
const freshness = 1_000;

/** Follows the context while its files change: other programs renew the credentials in them. */
export const followContext = (kubeconfig: string, contextName: string) => {
  let last: { readonly values: Context; readonly files: readonly string[] } | undefined;
  let lastState = "";
  let checkedAt = Number.NEGATIVE_INFINITY;
  let checking: Promise<Context> | undefined;

  const check = async () => {
    try {
      // On the first check there is nothing to compare, so `state` is `undefined` and the files
      // are read.
      const state = last && (await describeState(last.files));

      if (!last || state !== lastState) {
        // Assigned only after a successful read, so a half-written kubeconfig leaves the earlier
        // context in place.
        last = await readContext(kubeconfig, contextName);
        lastState = await describeState(last.files);
      }
    } catch (error) {
      // Whoever writes them may not be done yet.
      if (!last) {
        throw error;
      }
    }

    // Also reached after a failure that was passed over, so `get` waits out `freshness` before it
    // tries broken files again. A failed first check throws before this, and the next call tries
    // at once.
    checkedAt = performance.now();

    return last.values;
  };

  /** Looks at the files even if it just has. */
  const refresh = () => {
    // Calls that come during a check share its promise. It is cleared after a failure too, or that
    // one rejection would be given to every later call.
    checking ??= check().finally(() => {
      checking = undefined;
    });

    return checking;
  };

  return {
    refresh,
    // With a check that ended at 5000, a call at 5999 gets the kept values, and one at 6000 looks
    // at the files again.
    get: async (): Promise<Context> =>
      last && performance.now() - checkedAt < freshness ? last.values : refresh(),
  };
};

/**
 * Gives one text to compare, in the order of `files`. The inode tells a file that was replaced by
 * another of the same size and time. A missing file rejects the whole, which `check` treats like a
 * failed read.
 */
const describeState = async (files: readonly string[]) => {
  const states = await Promise.all(files.map((file) => stat(file)));

  return states.map(({ mtimeMs, size, ino }) => `${mtimeMs} ${size} ${ino}`).join();
};
