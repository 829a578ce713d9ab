import { ostrelPlatformClientRendererFeature } from "#account/platform/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { installClusterConnectFeature } from "#spaces/agent-installation/page/feature.ts";
import { ostrelSpacesFeature } from "#spaces/catalog/feature.ts";
import { useCopyFeature } from "#ui/components/copying/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import * as addCluster from "./add-cluster.ts";
import * as addClusterDialog from "./add-cluster-dialog.tsx";
import * as installCommand from "./install-command.ts";
import * as removeCluster from "./remove-cluster.ts";
import * as removeClusterDialog from "./remove-cluster-dialog.tsx";

/** Lets users share clusters in their spaces. */
export const clusterConnectModalsFeature = getFeature({
  id: "cluster-connect-modals-feature",
  register: (di) =>
    registerInjectablesFromModules(di, [
      addCluster,
      addClusterDialog,
      installCommand,
      removeCluster,
      removeClusterDialog,
    ]),
  dependencies: [
    clusterStateFeature,
    installClusterConnectFeature,
    messagingFeature,
    modalFeature,
    ostrelPlatformClientRendererFeature,
    ostrelSpacesFeature,
    selectFeature,
    useCopyFeature,
    varsFeature,
  ],
});
