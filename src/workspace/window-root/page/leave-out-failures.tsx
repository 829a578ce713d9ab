import { Component, type ComponentType, type ReactNode, Suspense } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { contributionFailedInjectionToken } from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";

type Props = {
  readonly subject?: unknown;
  readonly onFailure: (error: unknown) => void;
  readonly children: ReactNode;
};

type State = { readonly hasFailed: boolean; readonly failedSubject?: unknown };

const notFailed: State = { hasFailed: false, failedSubject: undefined };

/** Shows nothing in the place of what failed to render, until it is given another `subject`. */
export class FailureBoundary extends Component<Props, State> {
  override state = notFailed;

  static getDerivedStateFromError = (): State => ({ hasFailed: true, failedSubject: undefined });

  // Only here is it known before anything is drawn whether this subject has failed or the one before it.
  static getDerivedStateFromProps = (
    { subject }: Props,
    { hasFailed, failedSubject = subject }: State,
  ): State => (hasFailed && failedSubject === subject ? { hasFailed, failedSubject } : notFailed);

  override componentDidCatch(error: unknown) {
    this.props.onFailure(error);
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}

/** Names a contribution by where it is shown, and by its own name there. */
type ContributionId = { readonly surface: string; readonly id: string };

export const tellOfContributionFailureInjectable = getInjectable({
  id: "tell-of-contribution-failure",
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);

    return (error: unknown, { surface, id }: ContributionId) => {
      logError(`[CONTRIBUTION]: "${surface}:${id}" failed to render, and was left out`, error);

      for (const tell of di.injectMany(contributionFailedInjectionToken)) {
        try {
          tell(error, { surface, id });
        } catch (failure) {
          logError("[CONTRIBUTION]: telling of the failure failed", failure);
        }
      }
    };
  },
});

/** Shows what another feature contributes. Should that fail, the rest of the window goes on without it. */
export const Contribution = ({
  surface,
  id,
  component: Component,
}: ContributionId & { readonly component: ComponentType }) => {
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);

  return (
    <FailureBoundary
      subject={Component}
      onFailure={(error) => tellOfFailure(error, { surface, id })}
    >
      <Suspense>
        <Component />
      </Suspense>
    </FailureBoundary>
  );
};
