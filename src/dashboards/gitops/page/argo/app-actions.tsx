/*
 * Patches several applications of a cluster and reports progress, success and failure to the user.
 * Sync and refresh each supply only a verb and a function that derives the patch from an
 * application's current state. The shared part runs these patches a few at a time, repeats those
 * that met a conflict, and sorts the outcomes into one success and one failure notification.
 * Failures travel as results rather than exceptions, so one refused application doesn't stop the
 * others.
 */
import { limitAsync, partition, toMerged } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { Observer } from "mobx-react";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import {
  createPassingFailures,
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { type Application, applicationsKindBunch } from "#kube/kinds/argo/argo-cd.ts";
import { getResourceDescriptor } from "#kube/stores/base-store.ts";
import { tellWhileUnderWayInjectionToken } from "#resources/confirmed-actions/contracts.ts";
import { P } from "#ui/elements/elements.ts";

/** What is asked of an application, or why it can't be. */
type GetChange = (current: Application) => Result<object>;

/** So many requests run at once. */
const mostRequests = 5;

/** An application may change again and again while it is deployed. */
const mostAttempts = 5;

/** As many failures are told in full. */
const mostReasons = 5;

/** Asks the same of several applications, and tells the user how it went. */
export const changeApplicationsInjectable = getInjectable({
  id: "change-argo-applications",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Kept per cluster, since the API and the lookup of applications belong to one cluster.
  instantiate: (di, clusterId: string) => {
    const api = di.inject(applicationsKindBunch.apiInjectionToken, clusterId);
    const getApplication = di.inject(applicationsKindBunch.getResourceInjectionToken, clusterId);
    const tellWhileUnderWay = di.inject(tellWhileUnderWayInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);
    const failures = createPassingFailures(di.inject(showErrorNotificationInjectionToken));

    // Changes one application, calling itself again with a freshly read one after a conflict. The
    // attempt number is carried along and starts at 1.
    const changeOne = async (
      app: Application,
      getChange: GetChange,
      attempt = 1,
    ): Promise<Result<unknown>> => {
      // Asked anew at each attempt, because the reasons against a change may have arisen since the
      // last one.
      const change = getChange(app);

      if (!change.isOk) {
        return change;
      }

      const desc = getResourceDescriptor(app);
      // The merge is deep, so the annotations that a refresh puts under metadata survive beside
      // the resource version. A shallow spread would lose them.
      const outcome = await api.patchV2({
        desc,
        // So it is refused if the application is no longer as it was when we looked at it.
        data: toMerged(change.value, {
          metadata: { resourceVersion: app.getResourceVersion() },
        }),
        strategy: "merge",
      });

      if (outcome.isOk) {
        // Kubernetes keeps the resource version when a patch changes nothing. An unchanged version
        // thus means the same request was already in place, which is told as a failure rather than
        // a false success.
        return outcome.value?.getResourceVersion() === app.getResourceVersion()
          ? result.error(new Error("it has been asked for that already"))
          : outcome;
      }

      // Only a conflict, status 409, is worth another try. The fifth conflict in a row is returned
      // as it is, so the recursion ends.
      if (getErrorStatus(outcome.error) !== 409 || attempt === mostAttempts) {
        return outcome;
      }

      // The object at hand is outdated after a conflict, and patching with its version would be
      // refused again. If reading fails, that error becomes the outcome.
      const current = await getApplication({ desc });

      return current.isOk ? changeOne(current.value, getChange, attempt + 1) : current;
    };

    return async (
      apps: readonly Application[],
      { verb, done }: { readonly verb: string; readonly done: string },
      getChange: GetChange,
    ): Promise<void> => {
      // Drops what an earlier run with the same verb has left, before this run reports its own
      // failures.
      failures.forget(verb);
      // Observable so that the Observer below redraws the progress text by itself while requests
      // finish.
      const finished = observable.box(0);
      const stopTelling = tellWhileUnderWay(
        <Observer>
          {() => (
            <>
              {verb} {formatCount(apps)}
              {apps.length > 1 && `, ${finished.get()} so far`}
            </>
          )}
        </Observer>,
      );
      // Each call waits for a free slot, and a slot is held through all attempts for its
      // application.
      const change = limitAsync(async (app: Application) => {
        const outcome = await changeOne(app, getChange);
        // Counts failed applications as well, so the number tells how many are done with, not how
        // many succeeded.
        runInAction(() => finished.set(finished.get() + 1));

        return { app, outcome };
      }, mostRequests);
      // The progress notice is ended even if a call throws. The order of the given applications is
      // kept in both halves.
      const [changed, failed] = partition(
        await Promise.all(apps.map((app) => change(app))).finally(stopTelling),
        ({ outcome }) => outcome.isOk,
      );

      if (changed.length > 0) {
        showSuccess(`${done} ${formatCount(changed.map(({ app }) => app))}`);
      }

      if (failed.length > 0) {
        // With eight failures, five are told with their reasons and the rest is summed up as "and
        // 3 more".
        const shown = failed.slice(0, mostReasons);
        const rest = failed.length - shown.length;

        failures.show(
          verb,
          <>
            <P>
              Failed to {verb} {formatCount(failed.map(({ app }) => app))}
            </P>
            {shown.map(({ app, outcome }) => (
              <P key={app.selfLink}>
                {failed.length > 1 && `${app.getScopedName()}: `}
                {!outcome.isOk && formatUnknownError(outcome.error)}
              </P>
            ))}
            {rest > 0 && <P>and {rest} more</P>}
          </>,
          { clusterId },
        );
      }
    };
  },
});

/**
 * Names a single application, but only counts several or none.
 */
const formatCount = (apps: readonly Application[]): string =>
  apps.length === 1 ? `application ${apps[0]?.getScopedName()}` : `${apps.length} applications`;

/** Asks Argo CD to bring applications to what stands in their repositories. */
export const syncApplicationsInjectable = getInjectable({
  id: "sync-argo-applications",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const changeApplications = di.inject(changeApplicationsInjectable, clusterId);

    // The check and the patch both use the application as last read, so an operation that starts
    // in between leads to a conflict and a new check.
    return (apps: readonly Application[], prune: boolean): Promise<void> =>
      changeApplications(apps, { verb: "sync", done: "Started to sync" }, (current) => {
        // Covers an operation that is asked for but not yet taken up, as well as one that is
        // running. Patching now would alter that request.
        if (current.operation || current.isOperationInProgress()) {
          return result.error(new Error("another operation is in progress"));
        }

        // A sync asked for by hand follows the options and retries of the application's own
        // policy. Those that aren't set are left out of the patch altogether.
        const { syncOptions, retry } = current.getSyncPolicy() ?? {};

        return result.ok({
          operation: {
            initiatedBy: { username: "Ostrel" },
            sync: { prune, syncStrategy: { hook: {} }, ...(syncOptions && { syncOptions }) },
            ...(retry && { retry }),
          },
        });
      });
  },
});

/** Asks Argo CD to compare applications with their repositories now. */
export const refreshApplicationsInjectable = getInjectable({
  id: "refresh-argo-applications",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const changeApplications = di.inject(changeApplicationsInjectable, clusterId);

    // The change doesn't depend on the application's state, so nothing is checked first. Asking
    // for the same kind of refresh while the annotation still stands changes nothing and is
    // reported as asked for already.
    return (apps: readonly Application[], isHard: boolean): Promise<void> =>
      changeApplications(apps, { verb: "refresh", done: "Started to refresh" }, () =>
        result.ok({
          metadata: {
            annotations: { "argocd.argoproj.io/refresh": isHard ? "hard" : "normal" },
          },
        }),
      );
  },
});
