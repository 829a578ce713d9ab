import type { ReactNode } from "react";
import { useDi } from "#core/container/components/use-inject.ts";
import type { Log } from "#core/logging/contracts.ts";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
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
}) => {
  const di = useDi();

  return (
    <FailureBoundary
      subject={params}
      onFailure={(error, info) => {
        logError(`The ${part} of the details panel "${source}" failed to render`, error, info);
        tellOthersOfContributionFailure(di, error, { surface: "details-panel", id: source });
      }}
      renderFailure={() => fallback}
    >
      {children}
    </FailureBoundary>
  );
};
