/*
 * Offers parts of a tab's data to other code under the tokens of the contracts. All three values
 * wait for the same data of the tab and live as long as the dock tab lifecycle says, so they show
 * the tab's own state and not a second one.
 */
import { computed } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import { dockTabLifecycle } from "#workspace/dock/contracts.ts";
import {
  staticTabDataInjectable,
  visibleLogsInjectable,
  visibleRangeStateInjectable,
} from "../contracts.ts";
import { logsTabData } from "./tab-data.ts";

// What others may know of a tab with logs

export const visibleLogs = getInjectable({
  id: "visible-logs",
  injectionToken: visibleLogsInjectable,
  lifecycle: dockTabLifecycle,
  instantiate: async (di, tab) => {
    const { search } = await di.inject(logsTabData.data, tab);

    // Computed from the search model, so readers follow its lines as they change.
    return computed(() => ({ logs: search.lines.get() }));
  },
});

export const visibleRangeState = getInjectable({
  id: "visible-range-state",
  injectionToken: visibleRangeStateInjectable,
  lifecycle: dockTabLifecycle,
  instantiate: async (di, tab) => (await di.inject(logsTabData.data, tab)).visibleRange,
});

export const staticTabData = getInjectable({
  id: "static-logs-tab-data",
  injectionToken: staticTabDataInjectable,
  lifecycle: dockTabLifecycle,
  instantiate: async (di, tab) => (await di.inject(logsTabData.data, tab)).staticData,
});
