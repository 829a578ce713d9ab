/*
 * Declares the sections of the settings and gives the other modules a way to add blocks to them. A
 * block names its section by parentId, and the tab shows the blocks whose parentId is the id of
 * the shown section.
 */
import {
  type ClusterSettingsBlock,
  clusterSettingSectionInjectionToken,
  clusterSettingsBlockInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";

/**
 * The ids are used elsewhere as plain texts: blocks refer to them, the tab starts with "general"
 * and the notice about forbidden namespaces opens "namespaces". Change them together. The tab
 * sorts by orderNumber, so 25 puts Namespaces between Proxy and Terminal.
 */
const sections = [
  { id: "general", label: "General", orderNumber: 10 },
  { id: "proxy", label: "Proxy", orderNumber: 20 },
  { id: "namespaces", label: "Namespaces", orderNumber: 25 },
  { id: "terminal", label: "Terminal", orderNumber: 30 },
  { id: "metrics", label: "Metrics", orderNumber: 40 },
  { id: "node-shell", label: "Node Shell", orderNumber: 50 },
];

export const sectionsInjectableBunch = getInjectableBunch(
  sections.map((section) =>
    getInjectable({
      id: `cluster-setting-section-${section.id}`,
      injectionToken: clusterSettingSectionInjectionToken,
      instantiate: () => section,
    }),
  ),
);

/**
 * The id of the block has to be unique among the blocks, as it becomes part of the injectable's id
 * and the key in the rendered list.
 */
export const getSettingsBlockInjectable = (block: ClusterSettingsBlock) =>
  getInjectable({
    id: `cluster-settings-block-${block.id}`,
    injectionToken: clusterSettingsBlockInjectionToken,
    instantiate: () => block,
  });
