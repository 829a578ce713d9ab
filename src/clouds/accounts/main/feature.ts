import { appPathsFeature } from "#core/application-paths/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { ostrelCliAgnosticFeature } from "#shell/command-line/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as kubeconfigs from "./kubeconfigs.ts";

/** Keeps the kubeconfigs of clusters that are found in clouds. */
export const cloudKubeconfigsFeature = getFeature({
  id: "cloud-kubeconfigs",
  register: (di) => registerInjectablesFromModules(di, [kubeconfigs]),
  dependencies: [appPathsFeature, fsFeature, ostrelCliAgnosticFeature],
});
