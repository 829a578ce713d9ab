import {
  getCloudAiContextInjectable,
  requestClusterSpec,
} from "#clouds/assistant/page/contracts.ts";
import { getResolvedAwsCredentialsChannel } from "#clouds/aws/contracts.ts";
import { getTerminalSkillEnvInjectionToken } from "#core/ai-chat/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { unwrapResultOr } from "#core/utilities/results/unwrap-result.ts";

/** Tells which profile has found a cluster, and where it is. Nothing for clusters from elsewhere. */
export const findAwsPlaceOfClusterInjectable = make(
  "find-aws-place-of-cluster",
  (di) => async (clusterId: string) => {
    const spec = await requestClusterSpec(di, clusterId);
    const profileName = spec?.awsProfileName;

    if (!spec || typeof profileName !== "string") {
      return undefined;
    }

    // "arn:aws:eks:eu-north-1:111122223333:cluster/blue"
    const [, , , region, accountId] = spec.contextName.split(":");

    return { profileName, region, accountId };
  },
);

export const eksAiContextInjectable = getCloudAiContextInjectable({
  id: "eks-ai-context",
  distribution: "eks",
  describe: async (di, clusterId) => {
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
    ];
  },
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
