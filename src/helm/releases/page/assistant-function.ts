/*
 * Lets the assistant open the details of a release for the user. The cluster is checked first,
 * then the release is looked up by listing its namespace, and the view changes after both have
 * succeeded. A failure at either step rejects with an error and leaves what is shown as it was.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import { expectKnownClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  requestListHelmReleasesInjectionToken,
  type SelectedHelmRelease,
  showHelmReleaseInjectionToken,
} from "../contracts.ts";

export const openHelmReleaseFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<SelectedHelmRelease>()("open-helm-release"),
  offeredIn: "every-conversation",
  description:
    "Shows a Helm release in Ostrel: the cluster's Helm Releases list, with the release's details open beside it (its chart, values, resources and revisions). Use it to show the user a release you are talking about; the helm CLI is there for reading it yourself. Fails when the cluster has no such release. Fails when Ostrel knows no such cluster.",
  inputDescription:
    "`clusterId` (string): the Ostrel cluster id. `name` (string): the release name. `namespace` (string): the namespace the release is installed in.",
  inputSchema: {
    required: ["clusterId", "name", "namespace"],
    properties: {
      clusterId: { type: "string" },
      name: { type: "string" },
      namespace: { type: "string" },
    },
  },
  outputDescription: "Nothing. Resolves once the release is shown.",
  invoke: {
    consumptions: [
      expectKnownClusterInjectionToken,
      requestListHelmReleasesInjectionToken,
      showHelmReleaseInjectionToken,
    ],
    instantiate: (di) => () => async (release) => {
      const { clusterId, name, namespace } = release;
      // Awaited before the listing, so that an unknown cluster is reported as such and not as a
      // failed request for releases.
      await di.inject(expectKnownClusterInjectionToken)(clusterId);
      const releases = await di.inject(requestListHelmReleasesInjectionToken)()(
        clusterId,
        namespace,
      );

      // The listing covers the one namespace, so comparing names is enough. Releases whose content
      // is unreadable are listed too, and can therefore be opened.
      if (!releases.some((some) => some.name === name)) {
        throw new Error(
          `The cluster has no Helm release "${name}" in the namespace "${namespace}".`,
        );
      }

      // Passes on the whole input, cluster id included, and waits, because the function promises
      // to resolve once the release is shown.
      await di.inject(showHelmReleaseInjectionToken)()(release);
    },
  },
});
