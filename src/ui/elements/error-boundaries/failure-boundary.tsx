import { Component, type ErrorInfo, type ReactNode, Suspense } from "react";

type Props = {
  /** What may fail. Another one is given a new try. */
  readonly subject?: unknown;
  readonly onFailure: (error: unknown, info: ErrorInfo) => void;
  /** Takes the place of what failed to render: nothing unless given. */
  readonly renderFailure?: (error: unknown) => ReactNode;
  /** Takes the place of what still waits for something: nothing unless given. */
  readonly fallback?: ReactNode;
  readonly children: ReactNode;
};

type State = {
  readonly failure?: { readonly error: unknown; readonly subject?: unknown } | undefined;
};

/** Keeps what fails to render, or waits for its data, from taking all around it along. */
export class FailureBoundary extends Component<Props, State> {
  override readonly state: State = {};

  static readonly getDerivedStateFromError = (error: unknown): State => ({ failure: { error } });

  // Only here is it known before anything is drawn whether this subject has failed or the one before it.
  static readonly getDerivedStateFromProps = ({ subject }: Props, { failure }: State): State => {
    if (!failure) {
      return {};
    }

    const failed = "subject" in failure ? failure : { ...failure, subject };

    return failed.subject === subject ? { failure: failed } : { failure: undefined };
  };

  override componentDidCatch(error: unknown, info: ErrorInfo) {
    this.props.onFailure(error, info);
  }

  override render() {
    const { renderFailure, fallback, children } = this.props;
    const { failure } = this.state;

    return failure ? (
      renderFailure?.(failure.error)
    ) : (
      <Suspense fallback={fallback}>{children}</Suspense>
    );
  }
}
