import { yaml } from "#core/utilities/parsers/yaml.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  type QuarnAgentTemplateOptions,
  quoteForYaml,
} from "#spaces/agent-installation/contracts.ts";

// What users run in a terminal to install the agent in a cluster, and to remove it there

type Shell = "posix" | "powershell";

const fileName = "quarn-agent.yml";

/** The command puts a value into the manifest as it is, where a name like "true" would be no text. */
const toYaml = (value: string) => {
  const read = yaml.parse(`value: ${value}`);
  const isText =
    read.isOk && isObject(read.value) && (read.value as { value?: unknown }).value === value;

  return isText ? value : quoteForYaml(value);
};

export const getKubeResources: Readonly<Record<Shell, (templateUrl: string) => string>> = {
  posix: (url) => `curl ${url} --output ${fileName} --silent`,
  powershell: (url) => `Invoke-WebRequest -Uri ${url} -OutFile ${fileName}`,
};

type Variables = readonly (readonly [name: string, value: string])[];

const getVariables = (options: QuarnAgentTemplateOptions): Variables => [
  ["OSTREL_PLATFORM_K8S_CLUSTER_ID", options.clusterId],
  ["OSTREL_PLATFORM_SPACE_NAME", options.spaceName],
  ["QUARN_SERVER", options.quarnUrl],
  ["AUTO_UPDATE_URL", options.autoUpdateUrl],
  ["QUARN_TOKEN", options.quarnToken],
];

export const setEnvironments: Readonly<
  Record<Shell, (options: QuarnAgentTemplateOptions) => string>
> = {
  posix: (options) =>
    `export ${getVariables(options)
      .map(([name, value]) => `${name}=${shellQuoteByFamily.posix(toYaml(value))}`)
      .join(" ")}`,
  powershell: (options) =>
    getVariables(options)
      .map(([name, value]) => `$env:${name}=${shellQuoteByFamily.powershell(toYaml(value))}`)
      .join("; "),
};

const replaced = [
  "OSTREL_PLATFORM_K8S_CLUSTER_ID",
  "OSTREL_PLATFORM_SPACE_NAME",
  "QUARN_SERVER",
  "AUTO_UPDATE_URL",
  "QUARN_TOKEN",
];

export const replacePlaceholdersInFile: Readonly<Record<Shell, string>> = {
  posix: `envsubst < ${fileName}`,
  powershell: `(Get-Content -Path "${fileName}" -Raw) ${replaced
    .map((name) => `-replace '\\$${name}', $env:${name}`)
    .join(" ")} | Set-Content -Path "${fileName}"; Get-Content -Path "${fileName}" -Raw`,
};

export const chainBashCommands = (...commands: readonly string[]): string => commands.join(" && ");

/** Downloads the agent's manifest, fills it in and applies it to the cluster that kubectl is at. */
export const getInstallCommand = (
  shell: Shell,
  templateUrl: string,
  options: QuarnAgentTemplateOptions,
): string => {
  const steps = [
    getKubeResources[shell](templateUrl),
    setEnvironments[shell](options),
    replacePlaceholdersInFile[shell],
  ];
  const joined = shell === "powershell" ? steps.join("; ") : chainBashCommands(...steps);

  return `${joined} | kubectl apply -f -`;
};

const leftovers = [
  ["clusterrolebindings.rbac.authorization.k8s.io", "quarn-agent"],
  ["clusterrolebindings.rbac.authorization.k8s.io", "ostrel-platform"],
  ["clusterrole", "quarn-agent"],
  ["clusterrole", "ostrel-spaces"],
  ["clusterrole", "ostrel-cluster"],
  ["priorityclass", "ostrel-cluster"],
];

/** Removes what installing the agent has brought into a cluster. */
export const getCleanUpCommand = (shell: Shell): string =>
  [
    "kubectl delete ns ostrel-platform",
    ...leftovers.map(([resource, pattern]) =>
      shell === "powershell"
        ? `kubectl get ${resource} -o name | Select-String "${pattern}" | ForEach-Object { kubectl delete $_.Line }`
        : `kubectl get ${resource} -o name | grep ${pattern} | xargs kubectl delete`,
    ),
  ].join("\n");
