import { Component, type ReactNode } from "react";

type Props = {
  readonly onFailure: (error: unknown) => void;
  /** Takes the place of what failed to render: nothing unless given. */
  readonly renderFailure?: (error: unknown) => ReactNode;
  readonly children: ReactNode;
};

type State = { readonly failure?: { readonly error: unknown } };

/** Keeps what fails to render from taking all around it along. */
export class FailureBoundary extends Component<Props, State> {
  override readonly state: State = {};

  static readonly getDerivedStateFromError = (error: unknown): State => ({ failure: { error } });

  override componentDidCatch(error: unknown) {
    this.props.onFailure(error);
  }

  override render() {
    const { renderFailure, children } = this.props;
    const { failure } = this.state;

    return failure ? renderFailure?.(failure.error) : children;
  }
}
