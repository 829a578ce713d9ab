import { type ReactNode, Suspense } from "react";
import type { Log } from "#core/logging/contracts.ts";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";

/** Keeps a part of a panel that fails from taking the others along, until the panel shows something else. */
export const DetailsPanelErrorBoundary = ({
  source,
  part,
  logError,
  params,
  fallback,
  children,
}: {
  /** Which panel. */
  readonly source: string;
  readonly part: string;
  readonly logError: Log;
  /** What the panel was opened with. */
  readonly params: unknown;
  readonly fallback: ReactNode;
  readonly children: ReactNode;
}) => (
  <FailureBoundary
    subject={params}
    onFailure={(error, info) =>
      logError(`The ${part} of the details panel "${source}" failed to render`, error, info)
    }
    renderFailure={() => fallback}
  >
    <Suspense>{children}</Suspense>
  </FailureBoundary>
);
