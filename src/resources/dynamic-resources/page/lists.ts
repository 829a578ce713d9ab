import {
  DeviceClass,
  deviceClassStoreInjectionToken,
} from "#kube/kinds/dynamic-resources/device-class.ts";
import {
  getRequestedDeviceClassNames,
  ResourceClaim,
  resourceClaimStoreInjectionToken,
} from "#kube/kinds/dynamic-resources/resource-claim.ts";
import {
  ResourceClaimTemplate,
  resourceClaimTemplateStoreInjectionToken,
} from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import {
  ResourceSlice,
  resourceSliceStoreInjectionToken,
} from "#kube/kinds/dynamic-resources/resource-slice.ts";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import {
  deviceClassesTableKind,
  resourceClaimsTableKind,
  resourceClaimTemplatesTableKind,
  resourceSlicesTableKind,
} from "../contracts.ts";

export const {
  bunch: deviceClassesViewBunch,
  tableId: deviceClassesTableId,
  showTabBunch: showDeviceClassesTabBunch,
} = getKindView({
  id: deviceClassesTableKind,
  kindClass: DeviceClass,
  storeInjectionToken: deviceClassStoreInjectionToken,
  columns: [["Driver", 160, (deviceClass) => deviceClass.getDrivers()]],
});

export const {
  bunch: resourceClaimTemplatesViewBunch,
  tableId: resourceClaimTemplatesTableId,
  showTabBunch: showResourceClaimTemplatesTabBunch,
} = getKindView({
  id: resourceClaimTemplatesTableKind,
  kindClass: ResourceClaimTemplate,
  storeInjectionToken: resourceClaimTemplateStoreInjectionToken,
  columns: [
    ["Device Classes", 240, (template) => getRequestedDeviceClassNames(template.getClaimSpec())],
  ],
});

export const {
  bunch: resourceClaimsViewBunch,
  tableId: resourceClaimsTableId,
  columnInjectionToken: resourceClaimsColumnInjectionToken,
  showTabBunch: showResourceClaimsTabBunch,
} = getKindView({
  id: resourceClaimsTableKind,
  kindClass: ResourceClaim,
  storeInjectionToken: resourceClaimStoreInjectionToken,
  columns: [
    getStatusColumn((claim: ResourceClaim) => claim.getState(), {
      id: "state",
      header: "State",
      size: 180,
    }),
    ["Device Classes", 240, (claim) => getRequestedDeviceClassNames(claim.spec)],
  ],
});

export const {
  bunch: resourceSlicesViewBunch,
  tableId: resourceSlicesTableId,
  columnInjectionToken: resourceSlicesColumnInjectionToken,
  showTabBunch: showResourceSlicesTabBunch,
} = getKindView({
  id: resourceSlicesTableKind,
  kindClass: ResourceSlice,
  storeInjectionToken: resourceSliceStoreInjectionToken,
  isMadeByCluster: true,
  columns: [
    ["Driver", 160, (slice) => slice.getDriver()],
    ["Pool", 180, (slice) => slice.getPool()?.name],
    ["Node", 180, (slice) => (slice.appliesToAllNodes() ? "All nodes" : slice.getNodeName())],
    ["Devices", 90, (slice) => slice.getDevices().length],
  ],
});
