import { navigatorFeature } from "#catalog/navigator/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { clusterStateFeature } from "#kube/clusters/connecting/page/feature.ts";
import { integrationConnectorCommonFeature } from "#ui/components/connector-tables/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import * as integration from "./integration.tsx";
import * as removing from "./removing.ts";
import * as showNewAccount from "./show-new-account.ts";

/** The parts that all clouds have in common in windows. */
export const cloudAccountsPageFeature = getFeature({
  id: "cloud-accounts-page",
  register: (di) => registerInjectablesFromModules(di, [integration, removing, showNewAccount]),
  dependencies: [
    clusterStateFeature,
    tellingTelemetryFeature,
    dropDownMenuFeature,
    elementComponentFeature,
    integrationConnectorCommonFeature,
    navigatorFeature,
  ],
});
