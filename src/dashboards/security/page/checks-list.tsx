/*
 * Lists the failed checks of an object by handing FindingsTable its columns and the checks that
 * did not succeed. The ID is drawn as a link to a public explanation, while sorting and export use
 * its plain text.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";
import type { ReportedCheck } from "../reports.ts";
import { type FindingColumn, FindingsTable, severityColumn } from "./findings-table.tsx";

const CheckLink = ({ checkID }: ReportedCheck) => {
  const tellTelemetry = useInject(tellTelemetryInjectionToken);

  // The address takes the ID in lower case, so "KSV012" is looked up as "ksv012". The label keeps
  // the ID as it was reported.
  return (
    <BrowserLink
      to={`https://avd.aquasec.com/misconfig/${encodeURIComponent(checkID.toLowerCase())}`}
      onLinkOpened={() =>
        tellTelemetry({ name: "oci-image", action: "open-ksv-link", userInteraction: true })
      }
    >
      {checkID}
    </BrowserLink>
  );
};

const columns: readonly FindingColumn<ReportedCheck>[] = [
  {
    header: "ID",
    getText: ({ checkID }) => checkID,
    render: (check) => <CheckLink {...check} />,
  },
  severityColumn,
  { header: "Title", getText: ({ title }) => title },
];

/** The checks that an object has failed. */
export const ChecksList = ({
  checks,
  exportFileName,
}: {
  /**
   * May include passed checks, which are filtered out below. The IDs of the failed ones become row
   * keys, so they should not repeat.
   */
  readonly checks: readonly ReportedCheck[];
  readonly exportFileName: string;
}) => (
  <FindingsTable
    id="failed-checks"
    items={checks.filter(({ success }) => !success)}
    columns={columns}
    getId={({ checkID }) => checkID}
    getExplanation={({ description }) => description}
    exportFileName={exportFileName}
  />
);
