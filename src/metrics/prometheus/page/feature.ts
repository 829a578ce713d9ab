/*
 * Gathers the injectables that show and configure a cluster's Prometheus into one feature, and
 * names the features that have to be there with it. It holds no logic of its own.
 */
import { computedChannelFeature } from "#core/computed-channels/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { metricsProviderRendererFeature } from "#metrics/sources/page/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { switchFeature } from "#ui/components/controls/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { prometheusFeature } from "../feature.ts";
import * as details from "./details.ts";
import * as metricsInfo from "./metrics-info.tsx";
import * as settingsBlock from "./settings-block.tsx";

/** Lets users choose the Prometheus of a cluster, and tells them which one serves. */
export const prometheusRendererFeature = getFeature({
  id: "prometheus-renderer",
  // A module namespace holds exports only, so an injectable has to be exported from one of these
  // three modules to reach the container.
  register: (di) => registerInjectablesFromModules(di, [details, metricsInfo, settingsBlock]),
  dependencies: [
    computedChannelFeature,
    elementComponentFeature,
    kubeObjectDetailsPanelFeature,
    metricsProviderRendererFeature,
    prometheusFeature,
    switchFeature,
  ],
});
