/*
 * Connects the charts to the details panels, of which each tab has one entry in a shared
 * observable map. Showing a chart writes that entry, hiding clears it, and the selected chart is
 * derived from it, so there is no second state to keep in step.
 */
import { computed } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  detailsPanelsInjectionToken,
  getDetailsPanelKind,
} from "#resources/details/panels/contracts.ts";
import {
  type HelmChart,
  hideHelmChartDetailsPanelInjectionToken,
  selectedHelmChartInjectionToken,
  showHelmChartDetailsPanelInjectionToken,
} from "../contracts.ts";

export type ShownChart = { readonly clusterId: string; readonly chart: HelmChart };

export const helmChartPanelKind = getDetailsPanelKind<ShownChart>()("helm-chart");

const ofTab = getKeyedSingletonLifecycle<string>();

export const selectedHelmChartInjectable = getInjectable({
  id: "selected-helm-chart",
  injectionToken: selectedHelmChartInjectionToken,
  lifecycle: ofTab,
  instantiate: (di, tabId: string) => {
    const panels = di.inject(detailsPanelsInjectionToken);

    return computed(() => {
      const panel = panels.get(tabId);

      // The entry of the tab may belong to another kind of panel. The check of the kind is what
      // makes the cast of its params hold; for other kinds no chart is selected.
      return panel?.kind === helmChartPanelKind ? (panel.params as ShownChart).chart : undefined;
    });
  },
});

export const showHelmChartDetailsPanelInjectable = getInjectable({
  id: "show-helm-chart-details-panel",
  injectionToken: showHelmChartDetailsPanelInjectionToken,
  lifecycle: ofTab,
  // Whatever the tab showed before is replaced, as it has just one entry.
  instantiate: (di, tabId: string) => (params) =>
    di
      .inject(detailsPanelsInjectionToken)
      .set(tabId, { kind: helmChartPanelKind, scopeIds: [], params }),
});

export const hideHelmChartDetailsPanelInjectable = getInjectable({
  id: "hide-helm-chart-details-panel",
  injectionToken: hideHelmChartDetailsPanelInjectionToken,
  lifecycle: ofTab,
  instantiate: (di, tabId: string) => () =>
    di.inject(detailsPanelsInjectionToken).set(tabId, undefined),
});
