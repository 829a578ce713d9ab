import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";

// The agent (Quarn) leads a space's members to the cluster that it runs in.

/** The values that the manifest of the agent is filled in with. */
export type QuarnAgentTemplateOptions = {
  /** The address of the relay. */
  readonly quarnUrl: string;
  /** The secret by which the relay knows the agent. */
  readonly quarnToken: string;
  readonly clusterId: string;
  readonly spaceName: string;
  /** Where the agent finds its newer versions. */
  readonly autoUpdateUrl: string;
};

type InstallableSpaceCluster = {
  readonly spaceClusterId: string;
  readonly spaceName: string;
};

/** The address of the agent's manifest. */
export const quarnAgentTemplateUrlInjectionToken = getServiceInjectionToken<string>(
  "quarn-agent-template-url",
);

export const getQuarnAgentTemplateOptionsInjectionToken = getServiceInjectionToken<
  (cluster: InstallableSpaceCluster) => Promise<QuarnAgentTemplateOptions>
>("get-quarn-agent-template-options");

export const getQuarnAgentInstallTemplateInjectionToken = getServiceInjectionToken<
  (options: QuarnAgentTemplateOptions) => Promise<string>
>("get-quarn-agent-install-template");

/** Shares a cluster that this application reaches, and installs the agent there. */
export const installClusterConnectInjectionToken =
  getServiceInjectionToken<
    (
      cluster: { readonly id: string; readonly name: string },
      spaceName: string,
      region: string,
    ) => Promise<Result<string, string>>
  >("install-cluster-connect");

/** Whether everything that the agent needs is in a cluster. */
export const checkInstallStatusFromClusterInjectionToken = getInjectionToken2<
  (clusterId: string) => () => Promise<Result<string, string>>
>({ id: "check-install-status-from-cluster", cardinality: "one" })();

/** A text as YAML, which can mean nothing else. */
export const quoteForYaml = (text: string): string => `'${text.replaceAll("'", "''")}'`;
