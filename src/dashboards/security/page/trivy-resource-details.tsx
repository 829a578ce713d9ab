/*
 * Describes the details panel of config audits and of RBAC assessments, which share the same rows
 * and the same section. The components and rows read object.report.get() as they render and take
 * into account that it may give nothing. The three components are MobX observers, so they render
 * again when an observable that they have read changes. getDetails puts them together once for
 * each of the two kinds.
 */
import { observer } from "mobx-react";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { LocaleDate } from "#ui/components/texts/dates.tsx";
import { noFindings } from "../severities.ts";
import { ConfigAudit, RbacAssessment, type TrivyResourceKubeObject } from "../trivy-resources.ts";
import { ChecksList } from "./checks-list.tsx";
import { SeverityBadge, SeveritySummary } from "./severities.tsx";

type Props = DetailsProps<TrivyResourceKubeObject>;

/** How many checks an object has failed. */
export const TrivyResourceVulnerabilitySummary = observer(({ object }: Pick<Props, "object">) => (
  <SeveritySummary counts={object.report.get()?.summary ?? noFindings} of="failed checks" />
));

/** The worst that is known of an object. */
export const TrivyResourceOverview = observer(
  ({ object }: Pick<Props, "object">) =>
    object.hasVulnerabilities() && <SeverityBadge severity={object.highestSeverity.get()} />,
);

/** The checks that an object has failed. */
export const TrivyResourceDetails = observer(({ object }: Props) => {
  // A report may lack its checks as well as be absent, and either way an empty list goes on.
  const checks = object.report.get()?.checks ?? [];

  // A single failed check is enough to show the list, which is then given the passed checks too.
  return checks.every(({ success }) => success) ? (
    <NoItemsDetailItem>All checks have passed</NoItemsDetailItem>
  ) : (
    <ChecksList checks={checks} exportFileName="ostrel-failed-checks-export.csv" />
  );
});

/**
 * Both kinds are typed as TrivyResourceKubeObject here, so a row may use only what the two have in
 * common.
 */
const getDetails = (kindClass: typeof ConfigAudit | typeof RbacAssessment) =>
  getKindDetails<TrivyResourceKubeObject>(
    { kindClass },
    {
      rows: [
        ["Severity", ({ object }) => <TrivyResourceOverview object={object} />],
        ["Failed Checks", ({ object }) => <TrivyResourceVulnerabilitySummary object={object} />],
        [
          "Checked",
          ({ object }) => {
            // Without a report or a timestamp this is undefined, and React renders nothing for
            // that.
            const date = object.report.get()?.updateTimestamp;

            return date && <LocaleDate date={date} />;
          },
        ],
        [
          "Scanner",
          ({ object }) => {
            // The empty object lets the destructuring work where the report names no scanner.
            const { name, version } = object.report.get()?.scanner ?? {};

            // Parts that are missing are dropped before joining: a name without a version gives
            // the name alone, with no trailing space, and neither gives an empty text.
            return [name, version].filter(Boolean).join(" ");
          },
        ],
      ],
      sections: [{ title: "Failed Checks", orderNumber: 10, Component: TrivyResourceDetails }],
    },
  );

export const configAuditDetailsInjectable = getDetails(ConfigAudit);
export const rbacAssessmentDetailsInjectable = getDetails(RbacAssessment);
