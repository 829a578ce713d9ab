/*
 * Describes cron jobs, works out when they run next, and gives their API verbs to suspend and
 * resume them. The times come from the schedule parser, which tells a schedule that never comes
 * true from one that can't be read.
 */
import type { CronJobSpec, CronJobStatus } from "kubernetes-types/batch/v1.d.ts";
import { KubeObject, type ResourceDescriptor } from "#kube/api/kube-object.ts";
import { getApiClass } from "../api-class.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { getNextOccurrence } from "./schedules.ts";

export class CronJob extends KubeObject<CronJobSpec, CronJobStatus> {
  static readonly kind = "CronJob";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/batch/v1/cronjobs";

  getSchedule(): string {
    return this.spec.schedule ?? "";
  }

  isSuspended(): boolean {
    return this.spec.suspend ?? false;
  }

  /** Whether its schedule names a time that never comes, such as the 30th of February. */
  isNeverRun(): boolean {
    // A schedule that can't be read gives undefined there, so it does not count as never run.
    return getNextOccurrence(this.getSchedule(), new Date()) === "never";
  }

  /** After its last run, as an ISO text. Nothing when that time has passed, too. */
  getNextExecutionTime(): string | undefined {
    // A job that has not run yet is counted from its creation.
    const last = this.status?.lastScheduleTime ?? this.metadata.creationTimestamp;
    const next = last && getNextOccurrence(this.getSchedule(), new Date(last), this.spec.timeZone);

    // The next time is counted from the last run and not from now. With an hourly schedule, a last
    // run at 09:00 gives 10:00, and once it is past 10:00 without a new run the result is
    // undefined. The check for a Date also keeps out "never" and undefined.
    return next instanceof Date && next.getTime() >= Date.now() ? next.toISOString() : undefined;
  }
}

/** Its verbs throw, as all older ones do. */
export class CronJobApi extends getApiClass(CronJob) {
  /**
   * Sends just the one field, so the rest of the spec stays as it is.
   */
  requestSetSuspend(desc: ResourceDescriptor, suspend: boolean): Promise<CronJob> {
    return this.patch(desc, { spec: { suspend } }, "strategic") as Promise<CronJob>;
  }

  suspend(desc: ResourceDescriptor): Promise<CronJob> {
    return this.requestSetSuspend(desc, true);
  }

  resume(desc: ResourceDescriptor): Promise<CronJob> {
    return this.requestSetSuspend(desc, false);
  }
}

export const cronJobKindBunch = declareNamespacedKind(CronJob, {
  ApiClass: CronJobApi,
  api: { checkPreferredVersion: true },
});
export const cronJobApiInjectionToken = cronJobKindBunch.apiInjectionToken;
export const cronJobStoreInjectionToken = cronJobKindBunch.storeInjectionToken;
export const cronJobsInjectionToken = cronJobKindBunch.consumables.resourcesInjectionToken;
export const isCronJob = cronJobKindBunch.isOfKind;
