import { getResolvedAwsCredentialsChannel } from "#clouds/aws/contracts.ts";
import {
  aiContextInjectionToken,
  getTerminalSkillEnvInjectionToken,
} from "#core/ai-chat/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";
import { clusterMetadataInjectionToken } from "#kube/clusters/contracts.ts";
import {
  isKubernetesClusterContext,
  kubernetesClusterContextKind,
} from "#kube/clusters/entities/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";
import { selectedClusterTabInjectionToken } from "#resources/tabs/contracts.ts";

/** Tells which profile has found a cluster, and where it is. Nothing for clusters from elsewhere. */
export const findAwsPlaceOfClusterInjectable = make(
  "find-aws-place-of-cluster",
  (di) => async (clusterId: string) => {
    const clusters = await di.inject(requestEntitiesWithKindInjectionToken)({
      apiVersion: entityApiVersion,
      kind: kubernetesClusterContextKind,
    });
    const { spec } =
      clusters
        .filter(isKubernetesClusterContext)
        .find(({ metadata }) => metadata.id === clusterId) ?? {};
    const profileName = spec?.awsProfileName;

    if (!spec || typeof profileName !== "string") {
      return undefined;
    }

    // "arn:aws:eks:eu-north-1:111122223333:cluster/blue"
    const [, , , region, accountId] = spec.contextName.split(":");

    return { profileName, region, accountId };
  },
);

export const eksAiContextInjectable = getInjectable({
  id: "eks-ai-context",
  injectionToken: aiContextInjectionToken,
  instantiate: (di) => ({
    getContextText: async () => {
      const selectedTab = await di.inject(selectedClusterTabInjectionToken);
      const clusterId = selectedTab.get()?.clusterId;

      if (
        !clusterId ||
        di.inject(clusterMetadataInjectionToken, clusterId).get("distribution") !== "eks"
      ) {
        return undefined;
      }

      const place = await di.inject(findAwsPlaceOfClusterInjectable)(clusterId);

      return [
        "This is an Amazon EKS (Elastic Kubernetes Service) cluster running on AWS.",
        `AWS Account ID: ${place?.accountId || "unknown"}`,
        `AWS Profile: ${place?.profileName || "unknown"}`,
        `AWS Region: ${place?.region || "unknown"}`,
        "When suggesting commands or troubleshooting, you can reference AWS-specific tools and commands such as:",
        "- `aws eks` CLI commands (e.g., `aws eks describe-cluster`, `aws eks update-kubeconfig`)",
        "- `eksctl` for cluster management (e.g., `eksctl get cluster`, `eksctl scale nodegroup`)",
        "- AWS CloudWatch for logs and metrics",
        "- AWS IAM for access control and RBAC integration",
        "IMPORTANT: When using the terminal-skill, do NOT include `--profile` or similar AWS profile flags (e.g., `aws --profile some-profile ...`). The specified profile is not present in the AWS configs inside the terminal because of how Ostrel manages AWS credentials. Instead, the necessary AWS-specific environment variables are already injected into the terminal session, so authentication is handled automatically without explicit profile flags.",
      ].join("\n");
    },
  }),
});

export const eksTerminalSkillEnvInjectable = getInjectable({
  id: "eks-terminal-skill-env",
  injectionToken: getTerminalSkillEnvInjectionToken,
  instantiate:
    (di) =>
    async ({ clusterId }) => {
      const place = await di.inject(findAwsPlaceOfClusterInjectable)(clusterId);

      if (!place) {
        return {};
      }

      const environment = await di.inject(requestFromChannelInjectionToken)(
        getResolvedAwsCredentialsChannel,
        place.profileName,
      );

      return {
        ...unwrapResultOr(environment, {}),
        ...(place.region && { AWS_REGION: place.region }),
      };
    },
});
