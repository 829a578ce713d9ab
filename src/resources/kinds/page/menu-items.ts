import * as cronJobSuspension from "./cron-job/suspension-items.tsx";
import * as cronJobTrigger from "./cron-job/trigger.ts";
import * as cronJobTriggerDialog from "./cron-job/trigger-dialog.tsx";
import * as cronJobTriggerFailure from "./cron-job/trigger-failure.tsx";
import * as defaultIngressClass from "./ingress-class/default-items.tsx";
import * as podEviction from "./pod/evict-item.tsx";
import * as kubeconfig from "./service-account/kubeconfig.tsx";
import * as kubeconfigDialog from "./service-account/kubeconfig-dialog.tsx";
import * as restart from "./workload/restart-item.tsx";
import * as scaleDialog from "./workload/scale-dialog.tsx";
import * as scaling from "./workload/scaling.ts";

/** What can be done with objects of single kinds. */
export const menuItemModules = [
  cronJobSuspension,
  cronJobTrigger,
  cronJobTriggerDialog,
  cronJobTriggerFailure,
  defaultIngressClass,
  kubeconfig,
  kubeconfigDialog,
  podEviction,
  restart,
  scaleDialog,
  scaling,
];
