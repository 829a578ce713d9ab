/*
 * Registers what the actions module exports, and names the features for cluster records, for the
 * contracts shared with the window's page and for messaging as dependencies, so that those come
 * along with it.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { clusterSourceFeature } from "#kube/clusters/records/feature.ts";
import { dockToolsActionsContractsFeature } from "../feature.ts";
import * as actions from "./actions.ts";

/** Passes to the application window what tools ask for in docks. */
export const dockToolActionsMainFeature = getFeature({
  id: "dock-tool-actions-main",
  register: (di) => registerInjectablesFromModules(di, [actions]),
  dependencies: [clusterSourceFeature, dockToolsActionsContractsFeature, messagingFeature],
});
