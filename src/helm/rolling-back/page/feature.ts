/*
 * Registers the rollback dialog and the assistant's function that opens it. The dependencies cover
 * what both modules inject or render: helm's api, the state of clusters, modals, the select,
 * notifications and the application's root. The two share no state directly, as the function
 * reaches the dialog through its token.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as assistantFunction from "./assistant-function.ts";
import * as rollbackDialog from "./rollback-dialog.tsx";

/** Lets users go back to an earlier revision of a release. */
export const helmReleaseRollbackDialogFeature = getFeature({
  id: "helm-release-rollback-dialog",
  register: (di) => registerInjectablesFromModules(di, [assistantFunction, rollbackDialog]),
  dependencies: [
    clusterStateFeature,
    helmApiFeature,
    modalFeature,
    notificationsFeature,
    reactApplicationFeature,
    selectFeature,
  ],
});
