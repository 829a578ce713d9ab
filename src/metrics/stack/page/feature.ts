/*
 * Registers the operations, settings and status of the metrics stack as one feature, along with
 * the features for buttons, switches, logging and resource stacks that they build on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { kubeKindsFeature } from "#kube/kinds/feature.ts";
import { resourceStackFeature } from "#kube/manifests/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import * as operations from "./operations.ts";
import * as settings from "./settings.tsx";
import * as status from "./status.ts";

/** A Prometheus with all that it measures by, which users can install into a cluster. */
export const ostrelMetricsFeature = getFeature({
  id: "ostrel-metrics",
  // The manifests are not listed, since they are plain values that hold no injectables.
  register: (di) => registerInjectablesFromModules(di, [operations, settings, status]),
  dependencies: [
    buttonFeature,
    kubeKindsFeature,
    loggerFeature,
    resourceStackFeature,
    switchFeature,
  ],
});
