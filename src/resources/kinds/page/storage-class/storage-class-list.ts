import {
  StorageClass,
  storageClassStoreInjectionToken,
} from "#kube/kinds/storage-class/storage-class.ts";
import { storageClassesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const storageClassBunch = getKindList({
  id: storageClassesTableKind,
  kindClass: StorageClass,
  storeInjectionToken: storageClassStoreInjectionToken,
  columns: [
    ["Provisioner", 220, (storageClass) => storageClass.provisioner],
    ["Reclaim Policy", 120, (storageClass) => storageClass.getReclaimPolicy()],
    ["Volume Binding Mode", 180, (storageClass) => storageClass.getVolumeBindingMode()],
    ["Default", 80, (storageClass) => (storageClass.isDefault() ? "Yes" : "")],
  ],
});

export const storageClassTableId = storageClassBunch.kind;
export const storageClassColumnInjectionToken =
  storageClassBunch.contributables.columnInjectionToken;
