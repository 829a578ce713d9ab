import * as cronJobSuspension from "./cron-job/suspension-items.tsx";
import * as trigger from "./cron-job/trigger.tsx";
import * as triggerModal from "./cron-job/trigger-modal.tsx";
import * as defaultIngressClass from "./ingress-class/default-items.tsx";
import * as podEviction from "./pod/evict-item.tsx";
import * as kubeconfig from "./service-account/kubeconfig.tsx";
import * as kubeconfigModal from "./service-account/kubeconfig-modal.tsx";
import * as restart from "./workload/restart-item.tsx";
import * as scaleItem from "./workload/scale-item.ts";
import * as scaleModal from "./workload/scale-modal.tsx";

/** The menu items that only objects of single kinds have. */
export const menuItemModules = [
  cronJobSuspension,
  defaultIngressClass,
  kubeconfig,
  podEviction,
  kubeconfigModal,
  restart,
  scaleItem,
  scaleModal,
  trigger,
  triggerModal,
];
