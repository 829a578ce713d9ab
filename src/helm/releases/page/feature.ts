/*
 * Assembles the page's side of releases: the list, the panel with the details of one release, and
 * the function by which the assistant opens it. The modules imported from this folder supply the
 * injectables, and the features from elsewhere supply what these build on, such as list layout and
 * toolbar, menus, the code editor, notifications and the rollback dialog. Nothing runs here beyond
 * the registration.
 */
import { clusterSettingsFeature } from "#catalog/clusters/settings/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { helmApiFeature } from "#helm/feature.ts";
import { helmReleaseRollbackDialogFeature } from "#helm/rolling-back/page/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import { selectingNamespacesFeature } from "#kube/namespaces/feature.ts";
import { kubeClusterResourcesFeature } from "#kube/resource-sources/feature.ts";
import { kubeObjectListLayoutFeature } from "#resources/lists/page/feature.ts";
import {
  itemListExportFeature,
  itemListItemCountFeature,
  itemListSearchFeature,
  namespaceFilteringFeature,
} from "#resources/lists/toolbar/page/feature.ts";
import { kubernetesResourcesFeature } from "#resources/tabs/page/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import { menuFeature } from "#ui/components/menus/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import * as assistantFunction from "./assistant-function.ts";
import * as releaseDetails from "./release-details.ts";
import * as releasePanel from "./release-panel.tsx";
import * as releaseSecrets from "./release-secrets.ts";
import * as releases from "./releases.ts";
import * as releasesList from "./releases-list.tsx";
import * as shownRelease from "./shown-release.ts";

/** Lists the releases of clusters, and shows each. */
export const helmReleasesFeature = getFeature({
  id: "helm-releases",
  // Takes whole modules, so a new injectable exported from one of them needs no change here, while
  // a new module has to be both imported and added to this list. If a module starts to use tokens
  // of a further feature, that feature belongs among the dependencies below.
  register: (di) =>
    registerInjectablesFromModules(di, [
      assistantFunction,
      releaseDetails,
      releasePanel,
      releaseSecrets,
      releases,
      releasesList,
      shownRelease,
    ]),
  dependencies: [
    internalProxyFeature,
    helmReleaseRollbackDialogFeature,
    clusterSettingsFeature,
    clusterStateFeature,
    helmApiFeature,
    itemListExportFeature,
    itemListItemCountFeature,
    itemListSearchFeature,
    kubeClusterResourcesFeature,
    kubeObjectListLayoutFeature,
    kubernetesResourcesFeature,
    loggerFeature,
    menuFeature,
    monacoEditorFeature,
    namespaceFilteringFeature,
    notificationsFeature,
    selectingNamespacesFeature,
  ],
});
