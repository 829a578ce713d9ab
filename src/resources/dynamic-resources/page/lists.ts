/*
 * Declares the list views of the four device kinds, each with a search placeholder and its own
 * columns, and exports the parts of every view under names of their own. Most columns are given as
 * a header, a width and a getter; the state of a claim uses a status column instead. The exports
 * are destructured from the views, so each view must be declared before them.
 */
import { deviceClassesKindBunch } from "#kube/kinds/dynamic-resources/device-class.ts";
import {
  getRequestedDeviceClassNames,
  type ResourceClaim,
  resourceClaimsKindBunch,
} from "#kube/kinds/dynamic-resources/resource-claim.ts";
import { resourceClaimTemplatesKindBunch } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import { resourceSlicesKindBunch } from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";

export const deviceClassesViewBunch = getKindView(deviceClassesKindBunch, {
  searchPlaceholder: "Search Device Classes…",
  columns: [["Driver", 160, (deviceClass) => deviceClass.getDrivers()]],
});

/**
 * The same kind is exported under two names, so the table's id and its kind are one value here and
 * can't differ.
 */
export const {
  kind: deviceClassesTableId,
  kind: deviceClassesTableKind,
  showTabBunch: showDeviceClassesTabBunch,
} = deviceClassesViewBunch;

export const resourceClaimTemplatesViewBunch = getKindView(resourceClaimTemplatesKindBunch, {
  searchPlaceholder: "Search Resource Claim Templates…",
  columns: [
    ["Device Classes", 240, (template) => getRequestedDeviceClassNames(template.getClaimSpec())],
  ],
});

export const {
  kind: resourceClaimTemplatesTableId,
  kind: resourceClaimTemplatesTableKind,
  showTabBunch: showResourceClaimTemplatesTabBunch,
} = resourceClaimTemplatesViewBunch;

/**
 * The class names come from the claim's own spec, while templates pass the claim spec nested in
 * them to the same function.
 */
export const resourceClaimsViewBunch = getKindView(resourceClaimsKindBunch, {
  searchPlaceholder: "Search Resource Claims…",
  columns: [
    getStatusColumn((claim: ResourceClaim) => claim.getState(), {
      id: "state",
      header: "State",
      size: 180,
    }),
    ["Device Classes", 240, (claim) => getRequestedDeviceClassNames(claim.spec)],
  ],
});

/**
 * Unlike the two views above, this one also exports its column token, through which columns can be
 * added.
 */
export const {
  kind: resourceClaimsTableId,
  kind: resourceClaimsTableKind,
  columnInjectionToken: resourceClaimsColumnInjectionToken,
  showTabBunch: showResourceClaimsTabBunch,
} = resourceClaimsViewBunch;

/**
 * The node column checks for all nodes first, as the details of a slice do, so both word it alike.
 * The last column shows a count, not the devices.
 */
export const resourceSlicesViewBunch = getKindView(resourceSlicesKindBunch, {
  searchPlaceholder: "Search Resource Slices…",
  isMadeByCluster: true,
  columns: [
    ["Driver", 160, (slice) => slice.getDriver()],
    ["Pool", 180, (slice) => slice.getPool()?.name],
    ["Node", 180, (slice) => (slice.appliesToAllNodes() ? "All nodes" : slice.getNodeName())],
    ["Devices", 90, (slice) => slice.getDevices().length],
  ],
});

export const {
  kind: resourceSlicesTableId,
  kind: resourceSlicesTableKind,
  columnInjectionToken: resourceSlicesColumnInjectionToken,
  showTabBunch: showResourceSlicesTabBunch,
} = resourceSlicesViewBunch;
