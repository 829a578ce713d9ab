/*
 * Shares a cluster in a space and brings the agent into it, as one operation that is undone on the
 * platform when a step fails. The steps run in a fixed order: create the space cluster, get the
 * values for the manifest, fill it in, apply it and look for its objects. Steps throw inside, but
 * callers get a result with a message.
 */
import {
  createSpaceClusterInjectionToken,
  deleteSpaceClusterInjectionToken,
} from "#account/platform/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { kubeJsonApiInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { kubectlApplyAllInjectionToken } from "#kube/manifests/contracts.ts";
import {
  checkInstallStatusFromClusterInjectionToken,
  getQuarnAgentInstallTemplateInjectionToken,
  getQuarnAgentTemplateOptionsInjectionToken,
  installClusterConnectInjectionToken,
} from "../contracts.ts";

/**
 * Also the path of the namespace itself, which is the first object checked.
 */
const core = "/api/v1/namespaces/ostrel-platform";
const rights = "/apis/rbac.authorization.k8s.io/v1";
const rightsInNamespace = `${rights}/namespaces/ostrel-platform`;

/** What the manifest brings into a cluster. */
const pathsOfObjects = [
  core,
  `${core}/configmaps/ostrel-platform-cluster`,
  `${core}/serviceaccounts/quarn-agent`,
  `${core}/secrets/quarn-agent-cert`,
  "/apis/apps/v1/namespaces/ostrel-platform/deployments/quarn-agent",
  `${rightsInNamespace}/roles/quarn-agent-secret`,
  `${rightsInNamespace}/rolebindings/quarn-agent`,
  `${rights}/clusterroles/quarn-agent-impersonate`,
  `${rights}/clusterroles/ostrel-spaces-view`,
  `${rights}/clusterroles/ostrel-cluster-admin`,
  `${rights}/clusterrolebindings/quarn-agent-impersonate`,
  `${rights}/clusterrolebindings/ostrel-platform-read-teams`,
  `${rights}/clusterrolebindings/ostrel-platform-write-teams`,
];

const success = "install success";

export const checkInstallStatusFromClusterInjectable = getInjectable({
  id: "check-install-status-from-cluster",
  injectionToken: checkInstallStatusFromClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One such function is kept for each cluster id.
  instantiate: (di, clusterId: string) => async () => {
    try {
      const api = di.inject(kubeJsonApiInjectionToken, clusterId);
      // Waits for all reads, even after one has failed. A single rejected read is enough to make
      // the check fail.
      const read = await Promise.allSettled(pathsOfObjects.map((path) => api.get(path)));

      return read.every(({ status }) => status === "fulfilled")
        ? result.ok(success)
        : result.error("install failed");
    } catch {
      return result.error("Failed to check install status from cluster");
    }
  },
});

const failure = "Installing cluster connect failed.";

export const installClusterConnectInjectable = provide(
  installClusterConnectInjectionToken,
  (di) => async (cluster, spaceName, region) => {
    // Kept outside the steps, so that the handling of a failure knows whether there is something
    // to delete. This is the platform's id for the cluster, unlike cluster.id, by which this
    // application reaches it.
    let spaceClusterId: string | undefined;

    const install = async () => {
      const created = await di.inject(createSpaceClusterInjectionToken)({
        clusterName: cluster.name,
        description: cluster.name,
        region,
        spaceName,
      });
      spaceClusterId = created?.id;

      if (!spaceClusterId) {
        throw new Error("Failed to create Space cluster");
      }

      // Needs the new id, since the agent's token and secret are requested for that space cluster.
      const options = await di.inject(getQuarnAgentTemplateOptionsInjectionToken)({
        spaceClusterId,
        spaceName,
      });
      const manifest = await di.inject(getQuarnAgentInstallTemplateInjectionToken)(options);
      const applied = await di.inject(kubectlApplyAllInjectionToken)({
        resources: [manifest],
        clusterId: cluster.id,
      });

      // A failed apply comes back as a result, so it has to be thrown to reach the clean-up.
      if (!applied.isOk) {
        throw new Error("Installing template to cluster failed.");
      }

      const checked = await di.inject(checkInstallStatusFromClusterInjectionToken, cluster.id)();

      if (!checked.isOk) {
        throw new Error(checked.error);
      }
    };

    try {
      await install();

      return result.ok(success);
    } catch (error) {
      try {
        // Without an id nothing was shared, so there is nothing to take back. Objects already
        // applied to the cluster stay there.
        if (spaceClusterId) {
          await di.inject(deleteSpaceClusterInjectionToken)({
            spaceName,
            clusterId: spaceClusterId,
          });
        }
      } catch {
        // If the deletion fails too, the general message replaces that of the first error.
        return result.error(failure);
      }

      // A failed check gives "install failed", for example, while an error with an empty message
      // gives the general text.
      return result.error((error as Error).message || failure);
    }
  },
);
