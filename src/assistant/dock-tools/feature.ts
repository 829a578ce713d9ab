import { getFeature } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";

/** The contracts of main and windows for the tools that act in docks. */
export const dockToolsActionsContractsFeature = getFeature({
  id: "dock-tools-actions-contracts",
  register: () => {},
  dependencies: [messagingFeature],
});
