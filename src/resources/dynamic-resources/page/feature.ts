import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { draKubeObjectsFeature } from "#kube/kinds/dynamic-resources/feature.ts";
import { kubeResourceViewsFeature } from "#resources/registering/page/feature.ts";
import * as allocatedDevices from "./allocated-devices.ts";
import * as details from "./details.tsx";
import * as lists from "./lists.ts";

/** Lists and details of the devices, such as GPUs, that a cluster gives to pods. */
export const draResourceFeature = getFeature({
  id: "dra-resource",
  register: (di) => registerInjectablesFromModules(di, [allocatedDevices, details, lists]),
  dependencies: [draKubeObjectsFeature, kubeResourceViewsFeature],
});
