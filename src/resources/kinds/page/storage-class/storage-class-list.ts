/*
 * Defines the list of storage classes from their kind bunch and exports the parts of the result
 * under names of their own.
 */
import { storageClassKindBunch } from "#kube/kinds/storage-class/storage-class.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The default column stays blank for the other classes so that the default one stands out, whereas
 * the details panel spells out "No".
 */
export const storageClassBunch = getKindList(storageClassKindBunch, {
  columns: [
    ["Provisioner", 220, (storageClass) => storageClass.provisioner],
    ["Reclaim Policy", 120, (storageClass) => storageClass.getReclaimPolicy()],
    ["Volume Binding Mode", 180, (storageClass) => storageClass.getVolumeBindingMode()],
    ["Default", 80, (storageClass) => (storageClass.isDefault() ? "Yes" : "")],
  ],
});

/**
 * The first two names carry one value, the kind of the bunch.
 */
export const {
  kind: storageClassTableId,
  kind: storageClassesTableKind,
  columnInjectionToken: storageClassColumnInjectionToken,
  showTabBunch: showStorageClassesTabBunch,
  showTabInjectionToken: showStorageClassesTabInjectionToken,
  navigationTargetKind: storageClassesNavigationTargetKind,
  navigateToInjectionToken: navigateToStorageClassesInjectionToken,
} = storageClassBunch;
