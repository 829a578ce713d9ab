import { isPlainObject } from "es-toolkit";
import { YamlException, yaml } from "#core/utilities/parsers/yaml.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

// What a kubeconfig holds. Whatever the application has no use for passes through it unchanged.

type Fields = Readonly<Record<string, unknown>>;

export type KubeconfigContext = {
  readonly name: string;
  readonly context: Fields & { readonly cluster?: unknown; readonly user?: unknown };
};
export type KubeconfigCluster = { readonly name: string; readonly cluster: Fields };
export type KubeconfigUser = { readonly name: string; readonly user: Fields };

export type Kubeconfig = Fields & {
  readonly contexts: readonly KubeconfigContext[];
  readonly clusters: readonly KubeconfigCluster[];
  readonly users: readonly KubeconfigUser[];
  readonly "current-context"?: unknown;
};

/** All that it takes to reach a cluster. */
export type ValidatedContext = {
  readonly context: KubeconfigContext;
  readonly cluster: KubeconfigCluster;
  readonly user: KubeconfigUser;
};

const kinds = { contexts: "context", clusters: "cluster", users: "user" } as const;

/** What is left out of a kubeconfig, and why. */
export type KubeconfigProblem = {
  readonly listName: keyof typeof kinds;
  /** That of the entry, or its place. Nothing where the whole list is left out. */
  readonly entryName?: string;
  readonly reason: string;
};

/** Reads the text of a kubeconfig. Entries that are of no use are left out. It fails for what is no kubeconfig at all. */
export const readKubeconfig = (
  text: string,
): Result<
  { readonly config: Kubeconfig; readonly problems: readonly KubeconfigProblem[] },
  Error
> => {
  const parsed = yaml.parse(text);

  if (!parsed.isOk) {
    return result.error(new Error(`The text is no YAML${getPlaceOf(parsed.error)}`));
  }

  // To kubectl, too, an empty file is a kubeconfig without contexts.
  const config: unknown = parsed.value ?? {};

  if (!isPlainObject(config)) {
    return result.error(new Error("The text is no kubeconfig"));
  }

  const problems: KubeconfigProblem[] = [];

  const readEntries = (listName: keyof typeof kinds) => {
    const kind = kinds[listName];
    const list = config[listName] ?? [];
    const names = new Set<string>();

    if (!Array.isArray(list)) {
      problems.push({ listName, reason: `"${listName}" is no list` });

      return [];
    }

    return list.filter((entry, index) => {
      const name: unknown = entry?.name;
      const leaveOut = (reason: string, entryName = String(name)) =>
        problems.push({ listName, entryName, reason });

      if (typeof name !== "string" || !name) {
        leaveOut(`The ${kind} number ${index + 1} has no name`, `number ${index + 1}`);
      } else if (!isPlainObject(entry[kind])) {
        leaveOut(`The ${kind} "${name}" has no "${kind}" object`);
      } else if (names.has(name)) {
        leaveOut(`There is more than one ${kind} "${name}"`);
      } else {
        names.add(name);

        return true;
      }

      return false;
    });
  };

  const entries = {
    contexts: readEntries("contexts"),
    clusters: readEntries("clusters"),
    users: readEntries("users"),
  };

  return result.ok({ config: { ...config, ...entries }, problems });
};

/** What else the error tells quotes the text, which may be a credential. */
const getPlaceOf = (error: unknown) => {
  const [start] = (error instanceof YamlException && error.linePos) || [];

  return start ? `: see line ${start.line}, column ${start.col}` : "";
};

/** Finds the entries that a context names, or says which one is missing. */
export const validateKubeconfigContext = (
  { contexts, clusters, users }: Kubeconfig,
  contextName: string,
): Result<ValidatedContext, Error> => {
  const missing = (kind: string) =>
    result.error(
      new Error(`No valid ${kind} object provided in kubeconfig for context '${contextName}'`),
    );

  const context = contexts.find(({ name }) => name === contextName);

  if (!context) {
    return missing("context");
  }

  const cluster = clusters.find(({ name }) => name === context.context.cluster);

  if (!cluster) {
    return missing("cluster");
  }

  const user = users.find(({ name }) => name === context.context.user);

  return user ? result.ok({ context, cluster, user }) : missing("user");
};

/** The contexts of a config, each with what it takes to reach its cluster or the reason why it is of no use. */
export const splitKubeconfig = (config: Kubeconfig) =>
  config.contexts.map(({ name }) => ({
    contextName: name,
    validation: validateKubeconfigContext(config, name),
  }));

/** Writes a config as the text of a kubeconfig. */
export const dumpConfigYaml = (config: object): Result<string> => yaml.stringify(config);
