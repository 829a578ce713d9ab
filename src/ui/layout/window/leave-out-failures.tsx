import { Component, type ComponentType, type ReactNode, Suspense } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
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

export const tellOfContributionFailureInjectable = getInjectable({
  id: "tell-of-contribution-failure",
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);

    return (error: unknown, contribution: string) =>
      logError(`[CONTRIBUTION]: "${contribution}" failed to render, and was left out`, error);
  },
});

/** Shows what another feature contributes. Should that fail, the rest of the window goes on without it. */
export const Contribution = ({
  id,
  component: Component,
}: {
  /** For the log. */
  readonly id: string;
  readonly component: ComponentType;
}) => {
  const tellOfFailure = useInject(tellOfContributionFailureInjectable);

  return (
    <FailureBoundary subject={Component} onFailure={(error) => tellOfFailure(error, id)}>
      <Suspense>
        <Component />
      </Suspense>
    </FailureBoundary>
  );
};
