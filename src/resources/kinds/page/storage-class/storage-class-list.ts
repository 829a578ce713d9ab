import {
  StorageClass,
  storageClassStoreInjectionToken,
} from "#kube/kinds/storage-class/storage-class.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const storageClassBunch = getKindList({
  id: "storage-classes",
  kindClass: StorageClass,
  storeInjectionToken: storageClassStoreInjectionToken,
  columns: [
    ["Provisioner", 220, (storageClass) => storageClass.provisioner],
    ["Reclaim policy", 120, (storageClass) => storageClass.getReclaimPolicy()],
    ["Volume binding mode", 180, (storageClass) => storageClass.getVolumeBindingMode()],
    ["Default", 80, (storageClass) => (storageClass.isDefault() ? "Yes" : "")],
  ],
});

export const storageClassTableId = storageClassBunch.kind;
export const storageClassColumnInjectionToken =
  storageClassBunch.contributables.columnInjectionToken;
