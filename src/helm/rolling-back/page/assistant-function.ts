/*
 * Offers the assistant a function that proposes a rollback without doing one. It checks the
 * cluster, looks the release up by its name and namespace, waits for a pause in the user's typing
 * and then opens the rollback dialog. A failure on the way rejects before the dialog opens, and
 * the choice of the revision is left to the user.
 */
import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import {
  openHelmReleaseRollbackDialogInjectionToken,
  requestListHelmReleasesInjectionToken,
  type SelectedHelmRelease,
  toHelmRelease,
} from "#helm/releases/contracts.ts";
import { expectKnownClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";

export const openHelmRollbackDialogFunctionBunch = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<SelectedHelmRelease>()("open-helm-rollback-dialog"),
  offeredIn: "every-conversation",
  description:
    "Opens Ostrel's dialog for rolling a Helm release back, where the user picks the revision and rolls back themselves. Use it to propose a rollback the user should confirm rather than running helm rollback. Fails when the cluster has no such release. Fails when Ostrel knows no such cluster.",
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
  outputDescription: "Nothing. Resolves once the dialog is shown, before the user decides.",
  invoke: {
    consumptions: [
      expectKnownClusterInjectionToken,
      openHelmReleaseRollbackDialogInjectionToken,
      requestListHelmReleasesInjectionToken,
      userInputInjectionToken,
    ],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, name, namespace }, { signal }) => {
        // Comes first, so that an unknown cluster is reported as such and not as a missing
        // release.
        await di.inject(expectKnownClusterInjectionToken)(clusterId);
        const releases = await di.inject(requestListHelmReleasesInjectionToken)()(
          clusterId,
          namespace,
        );
        // Helm allows a name once in a namespace, so the first match is the only one.
        const release = releases.find((some) => some.name === name);

        if (!release) {
          throw new Error(
            `The cluster has no Helm release "${name}" in the namespace "${namespace}".`,
          );
        }

        // The user may have begun to type while the releases were read.
        await di.inject(userInputInjectionToken)().untilPause(signal);
        // Opening only sets the dialog's state, so the function ends while the user still decides.
        // The listed record goes through toHelmRelease because the dialog needs methods such as
        // getName and getId.
        di.inject(openHelmReleaseRollbackDialogInjectionToken)()({
          clusterId,
          release: toHelmRelease(release),
        });
      },
  },
});
