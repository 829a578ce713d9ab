import { parseKubectlArguments } from "./arguments/contracts.ts";

// What a model may have kubectl do without asking the user. What it has read may tell it to do anything.

export const readOnlyKubectlVerbs = [
  "get",
  "describe",
  "logs",
  "top",
  "api-resources",
  "api-versions",
  "cluster-info",
  "config",
  "events",
  "auth",
  "explain",
  "version",
] as const;

export const mutatingKubectlVerbs = [
  "delete",
  "edit",
  "create",
  "apply",
  "replace",
  "patch",
  "scale",
  "annotate",
  "label",
  "cordon",
  "uncordon",
  "drain",
  "taint",
  "set",
  "unset",
  "set-context",
  "set-cluster",
] as const;

export const shellOperators = /[|&;<>`$\\]/;

/** What else changes something, of the verbs that read. */
const readOnlySubCommands: ReadonlyMap<string, readonly string[]> = new Map([
  ["config", ["view", "get-contexts", "get-clusters", "get-users", "current-context"]],
  ["auth", ["can-i", "whoami"]],
]);

const outputFormats =
  /^(?:json|yaml|kyaml|name|wide|plaintext|plaintext-openapiv2|(?:go-template|template|jsonpath|jsonpath-as-json|custom-columns)(?:=.*)?)$/is;

/** What says nothing of the values of Secrets. The annotations can hold all of them. */
const sortingOfSecrets = /^\{?\.?(?:type|metadata(?:\.(?!annotations\b)\w+)+)\}?$/;

/**
 * Says why kubectl is not run with these arguments, the verb first, or gives nothing when it may be. Shell operators
 * are for the caller to check.
 */
export const getKubectlRefusal = (args: readonly string[]): string | undefined => {
  const [verb = ""] = args;

  if (!includes(readOnlyKubectlVerbs, verb)) {
    return includes(mutatingKubectlVerbs, verb)
      ? `Command "${verb}" is a mutating operation and is not allowed. Only readonly commands are permitted.`
      : `Unknown command "${verb}". Allowed readonly commands: ${readOnlyKubectlVerbs.join(", ")}.`;
  }

  const parsed = parseKubectlArguments(args);
  const [, ...names] = parsed.filter(({ option }) => !option).flatMap(({ written }) => written);
  const [subCommand = ""] = names;
  const subCommands = readOnlySubCommands.get(verb);

  if (subCommands && !subCommands.includes(subCommand)) {
    return `"${verb} ${subCommand}" is not allowed. After "${verb}" comes one of: ${subCommands.join(", ")}.`;
  }

  const refused = parsed.find(({ refusal }) => refusal);

  if (refused) {
    return refused.refusal;
  }

  const getValues = (name: string) =>
    parsed.filter(({ option }) => option === name).map(({ value = "" }) => value);
  const formats = getValues("--output");
  const unknownFormat = formats.find((format) => !outputFormats.test(format));

  if (unknownFormat !== undefined) {
    return `The output format "${unknownFormat}" is not allowed. Formats are json, yaml, name, wide, and jsonpath, go-template or custom-columns with what they show: "--output=jsonpath={.items[*].metadata.name}". None is read from a file.`;
  }

  if (!names.some(namesSecrets)) {
    return undefined;
  }

  if (!getValues("--sort-by").every((field) => sortingOfSecrets.test(field))) {
    return "Secrets are sorted by their .metadata or .type only.";
  }

  return getValues("--template").length > 0 ||
    formats.some((format) => !/^(?:wide|name)$/i.test(format))
    ? 'The values of Secrets are not shown. Their names are, by "get secrets" or with "-o name", and the names of their keys by "describe secret".'
    : undefined;
};

const includes = (verbs: readonly string[], verb: string) => verbs.includes(verb);

/** "pods,Secrets", "secrets.v1." and "secret/name" do. */
const namesSecrets = (argument: string) =>
  argument.split(",").some((resource) => /^secrets?(?:[./]|$)/i.test(resource));

/**
 * What kubectl has written, without the tokens of service accounts: "describe" shows these of all the values of
 * Secrets.
 */
const withoutServiceAccountTokens = (output: string): string =>
  output.replace(/^(token:[ \t]+)\S.*$/gm, "$1(hidden)");

/**
 * Has kubectl read something for a model, and gives what it wrote. Rejects with words for the model. Each option has its
 * value beside it, so that none is anything else to kubectl than it was to us.
 */
export const readWithKubectl = async (
  command: readonly string[],
  run: (args: readonly string[]) => Promise<string>,
): Promise<string> => {
  const refusal = getKubectlRefusal(command);

  if (refusal) {
    throw new Error(refusal);
  }

  const [verb] = command;
  const parsed = parseKubectlArguments(command);
  const names = parsed.filter(({ option }) => !option).flatMap(({ written }) => written);
  const options = parsed.flatMap(({ option, value = "true" }) =>
    option ? [`${option}=${value}`] : [],
  );
  const output = await run([...names, ...options]).catch((error) => {
    if (/maxBuffer/.test(String(error))) {
      throw new Error(getAdviceForLess(verb));
    }

    const said: string = error.stdout ?? error.message ?? "";

    // To say no is a failure to "auth can-i".
    if (verb === "auth" && /^no\b/.test(said)) {
      return said;
    }

    throw error;
  });

  // That there is nothing is said on standard error, which the model never sees.
  if (output.trim() === "") {
    return "Nothing was found: kubectl succeeded, and wrote no output.";
  }

  return verb === "describe" ? withoutServiceAccountTokens(output) : output;
};

const getAdviceForLess = (verb: string | undefined) =>
  `kubectl wrote more than 32 MB, which is too much. ${
    verb === "logs"
      ? 'Ask for a part of the log, such as "--tail=500" or "--since=10m".'
      : "Ask for less: name a namespace, a label or single objects."
  }`;
