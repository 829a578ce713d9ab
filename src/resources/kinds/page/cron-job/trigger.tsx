/*
 * Creates a Job from a CronJob on demand and answers with a boolean that a caller can act on. It
 * fetches the CronJob by its descriptor, turns it into a manifest under the given name, and sends
 * that to the same cluster. Either request may fail, and both failures take the same path through
 * the log and a notification.
 */
import { toMerged } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  createPassingFailures,
  showErrorNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { ResourceDescriptor } from "#kube/api/kube-object.ts";
import type { CronJob } from "#kube/kinds/cron-job/cron-job.ts";
import { getCronJobInjectionToken } from "#kube/kinds/cron-job/cron-job-actions.ts";
import { createJobInjectionToken } from "#kube/kinds/job/create-job.ts";
import { P } from "#ui/elements/elements.ts";

/** A job as the cron job would have it, which belongs to the cron job as well. */
const createManifest = ({ apiVersion, kind, metadata, spec }: CronJob, name: string) => {
  // Taken from the fetched CronJob because the reference needs its uid as well as its name.
  const owner = { apiVersion, kind, name: metadata.name, uid: metadata.uid };
  const ownMetadata = {
    name,
    namespace: metadata.namespace,
    annotations: { "cronjob.kubernetes.io/instantiate": "manual" },
    ownerReferences: [{ ...owner, controller: true, blockOwnerDeletion: true }],
  };

  // Everything beside the metadata, such as the spec, is taken over as it is. In the metadata a
  // template label "app" survives, while the fields set above win over those of the template.
  return {
    ...spec.jobTemplate,
    metadata: toMerged({ ...spec.jobTemplate?.metadata }, ownMetadata),
  };
};

/** Runs a cron job once, now. Tells the user when that fails, and answers whether there is a job. */
export const triggerCronJobInjectable = getInjectable({
  id: "trigger-cron-job",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const getCronJob = di.inject(getCronJobInjectionToken, clusterId);
    const createJob = di.inject(createJobInjectionToken, clusterId);
    const logWarning = di.inject(logWarningInjectionToken);
    // Lives as long as this injectable, which is kept per cluster, so namespace and name are
    // enough as the key of a failure.
    const failures = createPassingFailures(di.inject(showErrorNotificationInjectionToken));

    return async (cronJob: ResourceDescriptor, jobName: string): Promise<boolean> => {
      const cronJobName = `${cronJob.namespace}/${cronJob.name}`;
      // A new run starts without the failure that an earlier run left under the same key.
      failures.forget(cronJobName);

      // Returns false in every case, so that a failing step can report and answer in one
      // expression.
      const tell = (reason: string, error: unknown) => {
        logWarning(`Failed to manually trigger CronJob ${cronJobName}: ${reason}`, error);
        failures.show(
          cronJobName,
          <>
            <P>
              Failed to manually trigger CronJob <b>{cronJobName}</b>:
            </P>
            <P>{reason}</P>
            <P>{formatUnknownError(error)}</P>
          </>,
          { clusterId },
        );

        return false;
      };

      const found = await getCronJob(cronJob);

      if (!found.isOk) {
        return tell("Could not retrieve the CronJob.", found.error);
      }

      const created = await createJob({ data: createManifest(found.value, jobName) });

      // The right side runs only when the creation failed, and its false then becomes the answer.
      return created.isOk || tell(`Could not create Job "${jobName}".`, created.error);
    };
  },
});
