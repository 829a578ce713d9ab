import { observer } from "mobx-react";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Span } from "#ui/elements/elements.ts";
import type { ExposedSecretState, ScanStatus, VulnerabilityState } from "../oci-image.ts";
import { SeveritySummary } from "./severities.tsx";

const texts: Readonly<Record<ScanStatus, string>> = {
  unknown: "Not scanned",
  loading: "Loading…",
  unreadable: "Could not be read",
  scanning: "Scanning…",
  scanned: "Scanned",
};

/** The words for what is known of an image. */
export const getScanStatus = (status: ScanStatus): string => texts[status];

export const DetailsScanStatus = ({ status }: { readonly status: ScanStatus }) => (
  <Span
    $flex={{ gap: "xs", verticalAlign: "center" }}
    $color={
      status === "unreadable" ? "warning" : status === "scanned" ? "textHighlight" : "textMuted"
    }
  >
    {status === "scanning" && <Spinner $size="m" />}
    {getScanStatus(status)}
  </Span>
);

/** The findings of a scan, or why nothing is known. Only what was scanned can be clean. */
export const Findings = observer(
  ({
    state: { status, counts },
    of: things,
  }: {
    readonly state: VulnerabilityState | ExposedSecretState;
    readonly of?: string | undefined;
  }) =>
    status === "scanned" ? (
      <SeveritySummary counts={counts} of={things} />
    ) : (
      <DetailsScanStatus status={status} />
    ),
);
