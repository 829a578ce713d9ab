/*
 * Adds the items for suspending and resuming to the menu of a cron job. One factory makes both,
 * from a label, an icon, the action to run and a test of when to show. A click first asks for
 * confirmation, and only then does the action run on the cron job's descriptor.
 */
import { computed } from "mobx";
import type { ComponentType } from "react";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { type CronJob, isCronJob } from "#kube/kinds/cron-job/cron-job.ts";
import {
  resumeCronJobInjectionToken,
  suspendCronJobInjectionToken,
} from "#kube/kinds/cron-job/cron-job-actions.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import { runConfirmedActionInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { PauseCircleIcon, PlayCircleOutlineIcon } from "#ui/components/icons/named-icons.tsx";

/** Only one of the two shows, by the state that the cron job is in. */
const getSuspensionItem = (
  labelText: "Suspend" | "Resume",
  Icon: ComponentType,
  actionToken: typeof suspendCronJobInjectionToken,
  isVisible: (cronJob: CronJob) => boolean,
) => {
  // Gives "suspend" or "resume", which goes into the ids and the texts, so the two items cannot
  // clash.
  const verb = labelText.toLowerCase();

  return getInjectable({
    id: `${verb}-menu-item`,
    injectionToken: kubeObjectMenuItemInjectionToken,
    lifecycle: kubeObjectMenuItemLifecycle,
    // The injections happen once per instance of the item, and the function returned at the end is
    // then called with the object of a menu.
    instantiate: (di, { clusterId }) => {
      const act = di.inject(actionToken, clusterId);
      const runConfirmedAction = di.inject(runConfirmedActionInjectionToken);

      const confirmAndAct = (cronJob: KubeObject) =>
        runConfirmedAction({
          clusterId,
          object: cronJob,
          labelOk: labelText,
          question: () => (
            <>
              Are you sure you want to {verb} the CronJob <b>{cronJob.getName()}</b>?
            </>
          ),
          // Passed as a function, so that nothing is sent to the cluster before the user agrees.
          run: () => act(getResourceDescriptor(cronJob)),
          failure: { action: `${verb} CronJob`, name: cronJob.getName() },
        });

      // The menu token serves objects of other kinds too; these get an empty list, which adds no
      // item.
      return (object) =>
        isCronJob(object)
          ? {
              id: `${verb}-cron-job`,
              kind: "action",
              labelText,
              Icon,
              orderNumber: 20,
              isVisible: computed(() => isVisible(object)),
              // Visibility is computed from the cron job, so an observer of it sees the items
              // change places. Both can share one order number, since their tests are opposites.
              onClick: () => confirmAndAct(object),
            }
          : [];
    },
  });
};

export const suspendMenuItemInjectable = getSuspensionItem(
  "Suspend",
  PauseCircleIcon,
  suspendCronJobInjectionToken,
  (cronJob) => !cronJob.isSuspended(),
);

export const resumeMenuItemInjectable = getSuspensionItem(
  "Resume",
  PlayCircleOutlineIcon,
  resumeCronJobInjectionToken,
  (cronJob) => cronJob.isSuspended(),
);
