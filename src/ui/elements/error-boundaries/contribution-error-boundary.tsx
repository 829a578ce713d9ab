import { type ComponentType, type ReactNode, useMemo, useState } from "react";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { type ComponentDi, useInject } from "#core/container/components/use-inject.ts";
import { make, provide } from "#core/container/injectable.ts";
import {
  contributionFailedInjectionToken,
  retryFailedContributionsInjectionToken,
} from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { FailureBoundary } from "./failure-boundary.tsx";

/** Names a contribution by where it is shown, and by its own name there. */
type ContributionId = { readonly surface: string; readonly id: string };

/** Tells those who act on it that a contribution failed, such as who turns off the extension that it is from. */
export const tellOthersOfContributionFailure = (
  di: ComponentDi,
  error: unknown,
  contribution: ContributionId,
): void => {
  for (const tell of di.injectMany(contributionFailedInjectionToken)) {
    try {
      tell(error, contribution);
    } catch (failure) {
      di.inject(logErrorInjectionToken)("[CONTRIBUTION]: telling of the failure failed", failure);
    }
  }
};

export const tellOfContributionFailureInjectable = make("tell-of-contribution-failure", (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

  return (error: unknown, { surface, id }: ContributionId) => {
    const contribution = `${surface}:${id}`;
    logError(`[CONTRIBUTION]: "${contribution}" failed to render, and was left out`, error);

    for (const send of di.injectMany(sendErrorTelemetryEventInjectionToken)) {
      withOrphanPromiseFor("send-contribution-failure")(send)(error, {
        name: "window",
        action: "contribution-failed",
        userInteraction: false,
        params: { contribution },
      });
    }

    tellOthersOfContributionFailure(di, error, { surface, id });
  };
});

/** The functions that show a contribution once more that was left out. */
export const retriesOfContributionsInjectable = make(
  "retries-of-contributions",
  () => new Set<() => void>(),
);

export const retryFailedContributionsInjectable = provide(
  retryFailedContributionsInjectionToken,
  (di) => {
    const retries = di.inject(retriesOfContributionsInjectable);

    return () => {
      const waiting = [...retries];
      retries.clear();

      for (const retry of waiting) {
        retry();
      }
    };
  },
);

/**
 * Shows what another feature contributes. Should that fail, its place stays empty until it is given another
 * component, and the rest of the window goes on:
 *
 *     <ContributionErrorBoundary surface="status-bar-item" id={item.id} Contribution={item.Component} />
 */
export const ContributionErrorBoundary = <Props extends object>({
  surface,
  id,
  Contribution,
  contributionProps,
  fallback,
}: ContributionId & {
  readonly Contribution: ComponentType<Props>;
  /** Shown while the contribution is on its way. */
  readonly fallback?: ReactNode;
} & (object extends Props
    ? { readonly contributionProps?: Props }
    : { readonly contributionProps: Props })) => {
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);
  const retries = useInject(retriesOfContributionsInjectable);
  const [attempt, setAttempt] = useState(0);
  // Another attempt counts as another contribution.
  const subject = useMemo(() => ({ Contribution }), [Contribution, attempt]);

  return (
    <FailureBoundary
      subject={subject}
      fallback={fallback}
      onFailure={(error) => {
        retries.add(() => setAttempt((before) => before + 1));
        tellOfFailure(error, { surface, id });
      }}
    >
      <Contribution {...(contributionProps as Props)} />
    </FailureBoundary>
  );
};
