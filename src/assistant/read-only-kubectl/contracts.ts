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

const refusedOptions: ReadonlyMap<string, string> = new Map(
  (
    [
      [["--raw", "-v", "--v", "--vmodule"], "it can show the values of Secrets"],
      [["--kubeconfig", "--kuberc", "--server", "-s"], "the cluster is already chosen"],
      [["--filename", "-f", "--kustomize", "-k"], "it reads files or web addresses"],
      [["--output-directory", "--cache-dir", "--profile", "--profile-output"], "it writes files"],
      [["--log-dir", "--log-file"], "it writes files"],
      [["--"], "what follows it would be no option any more"],
      [["--follow", "--watch", "-w", "--watch-only"], "the command would never end"],
    ] as const
  ).flatMap(([names, why]) => names.map((name) => [name, why])),
);

/**
 * Says why kubectl is not run with these arguments, the verb first, or gives nothing when it may be. Verbs and
 * shell operators are for the caller to check.
 */
export const getKubectlRefusal = (args: readonly string[]): string | undefined => {
  const [verb = "", subCommand = ""] = args;
  const subCommands = readOnlySubCommands.get(verb);

  if (subCommands && !subCommands.includes(subCommand)) {
    return `"${verb} ${subCommand}" is not allowed. After "${verb}" comes one of: ${subCommands.join(", ")}.`;
  }

  const parsed = parseKubectlArguments(args);

  for (const { option = "" } of parsed) {
    const why =
      verb === "logs" && option === "-f"
        ? refusedOptions.get("--follow")
        : refusedOptions.get(option);

    if (why) {
      return `The option ${option} is not allowed: ${why}.`;
    }
  }

  const formats = parsed
    .filter(({ option }) => option === "--output" || option === "-o")
    .map(({ value = "" }) => value.toLowerCase());

  if (formats.some((format) => /^[a-z-]*file\b/.test(format))) {
    return "Output formats that are read from a file are not allowed. Write the format into the command.";
  }

  if (verb === "config" && parsed.some(({ option }) => option === "--flatten")) {
    return "The option --flatten is not allowed: it shows the user's credentials.";
  }

  const showsValues =
    formats.some((format) => format !== "" && format !== "wide" && format !== "name") ||
    parsed.some(({ option }) => option === "--template");

  return showsValues && parsed.some(({ option, written }) => !option && written.some(namesSecrets))
    ? 'The values of Secrets are not shown. Their names are, by "get secrets" or with "-o name", and the names of their keys by "describe secret".'
    : undefined;
};

/** "pods,Secrets", "secrets.v1." and "secret/name" do. */
const namesSecrets = (argument: string) =>
  argument.split(",").some((resource) => /^secrets?(?:[./]|$)/i.test(resource));

/**
 * What kubectl has written, without the tokens of service accounts: "describe" shows these of all the values of
 * Secrets.
 */
const withoutServiceAccountTokens = (output: string): string =>
  output.replace(/^(token:[ \t]+)\S.*$/gm, "$1(hidden)");

/** The output of kubectl as a model reads it. That there is nothing is said on standard error, which it never sees. */
export const getAnswerOfKubectl = ([verb]: readonly string[], output: string): string => {
  if (output.trim() === "") {
    return "Nothing was found: kubectl succeeded, and wrote no output.";
  }

  return verb === "describe" ? withoutServiceAccountTokens(output) : output;
};
