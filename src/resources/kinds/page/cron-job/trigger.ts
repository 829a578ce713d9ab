/*
 * Runs a CronJob by hand through a dialog whose state lives in two observable boxes, one for the
 * CronJob in question and one for the typed name. The menu item fills both boxes, which opens the
 * dialog. The trigger reads them, fetches the CronJob, creates a Job that it owns, and empties the
 * first box once the Job exists. A failure at either request is logged and shown, and leaves the
 * boxes as they are.
 */
import { toMerged } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import { type CronJob, isCronJob } from "#kube/kinds/cron-job/cron-job.ts";
import { getCronJobInjectionToken } from "#kube/kinds/cron-job/cron-job-actions.ts";
import { createJobInjectionToken } from "#kube/kinds/job/create-job.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { PlayCircleIcon } from "#ui/components/icons/named-icons.tsx";
import { showTriggerFailureInjectable } from "./trigger-failure.tsx";

/** The longest that the name of a job can be. */
export const longestJobName = 63;

/**
 * What the dialog needs to know about one run. It names the CronJob without its spec, which the
 * trigger fetches when it runs.
 */
export type Trigger = {
  readonly clusterId: string;
  readonly cronJob: ResourceDescriptor;
  readonly defaultJobName: string;
};

/** The cron job that the window's dialog runs. Nothing while it is closed. */
export const cronJobTriggerDialogStateInjectable = getInjectable({
  id: "cron-job-trigger-dialog-state",
  // The box keeps the value as it is, without making its fields observable. Observers react when
  // another trigger is set, so replace the whole value instead of changing a field.
  instantiate: () => observable.box<Trigger | undefined>(undefined, { deep: false }),
});

/** What the user has typed. */
export const cronJobTriggeredJobNameStateInjectable = getInjectable({
  id: "cron-job-triggered-job-name-state",
  // Holds the proposed name from the moment the dialog opens, and is set anew at each opening.
  instantiate: () => observable.box(""),
});

export const createOwnedJobInjectable = getInjectable({
  id: "create-owned-job",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const createJob = di.inject(createJobInjectionToken, clusterId);

    return (name: string, cronJob: CronJob) => {
      const { apiVersion, kind, metadata, spec } = cronJob;
      // An owner reference needs the uid, which a descriptor lacks, so this takes the whole
      // CronJob. With the reference in place, Kubernetes can clean up the Job when its CronJob is
      // deleted.
      const owner = { apiVersion, kind, name: metadata.name, uid: metadata.uid };
      const ownMetadata = {
        name,
        namespace: metadata.namespace,
        annotations: { "cronjob.kubernetes.io/instantiate": "manual" },
        ownerReferences: [{ ...owner, controller: true, blockOwnerDeletion: true }],
      };

      // The merge gives a new object and leaves the CronJob's template untouched. Labels of the
      // template stay, and its annotations are kept next to the one added here, while name and
      // namespace come from this method. A template without metadata counts as an empty one.
      return createJob({
        data: {
          ...spec.jobTemplate,
          metadata: toMerged({ ...spec.jobTemplate?.metadata }, ownMetadata),
        },
      });
    };
  },
});

/** Runs the cron job of the dialog, which closes once there is a job. */
export const triggerCronJobInjectable = getInjectable({
  id: "trigger-cron-job",
  // Dependencies are injected at each call, since the cluster is known only from the open dialog.
  instantiate: (di) => async () => {
    const state = di.inject(cronJobTriggerDialogStateInjectable);
    // Both boxes are read before the first await, so the rest of the run keeps this CronJob and
    // this name whatever happens to the dialog meanwhile.
    const trigger = state.get();

    if (!trigger) {
      return;
    }

    const { clusterId, cronJob, defaultJobName } = trigger;
    const jobName = di.inject(cronJobTriggeredJobNameStateInjectable).get().trim();
    const name = jobName || defaultJobName;
    const cronJobName = `${cronJob.namespace}/${cronJob.name}`;
    const logWarning = di.inject(logWarningInjectionToken);
    const showFailure = di.inject(showTriggerFailureInjectable);
    // Fetched at the time of the run, so the Job follows the template that the cluster holds now.
    const found = await di.inject(getCronJobInjectionToken, clusterId)(cronJob);

    if (!found.isOk) {
      logWarning(
        `Failed to retrieve CronJob ${cronJobName} while manually triggering it`,
        found.error,
      );
      showFailure(cronJobName, "Could not retrieve the CronJob.", found.error);

      return;
    }

    const created = await di.inject(createOwnedJobInjectable, clusterId)(name, found.value);

    if (created.isOk) {
      // After an await the code is no longer part of any action, so the change needs one of its
      // own.
      runInAction(() => state.set(undefined));
    } else {
      logWarning(
        `Failed to create Job "${name}" from CronJob ${cronJobName} while manually triggering it`,
        created.error,
      );
      showFailure(cronJobName, `Could not create Job "${name}".`, created.error);
    }
  },
});

export const triggerMenuItemInjectable = getInjectable({
  id: "trigger-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, { clusterId }) => {
    const state = di.inject(cronJobTriggerDialogStateInjectable);
    const jobName = di.inject(cronJobTriggeredJobNameStateInjectable);

    const openDialog = ({ metadata: { name, namespace } }: CronJob) => {
      const defaultJobName = `${name}-manual-${Date.now()}`.slice(0, longestJobName);

      // One action for both boxes, so no observer sees the new CronJob together with the name
      // typed for an earlier one.
      runInAction(() => {
        state.set({ clusterId, cronJob: { name, namespace }, defaultJobName });
        jobName.set(defaultJobName);
      });
    };

    return (object) =>
      isCronJob(object)
        ? {
            id: "trigger-cron-job",
            kind: "action",
            labelText: "Trigger",
            Icon: PlayCircleIcon,
            orderNumber: 10,
            onClick: () => openDialog(object),
          }
        : [];
  },
});
