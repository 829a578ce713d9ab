/*
 * Shows severities as coloured badges: one badge with a name, a row of badges with counts, and a
 * legend. A badge carries its severity in lower case as a class, and the stylesheet lower-cases
 * the names in severityColors in the same way, so a colour reaches its badge only while both sides
 * spell the class alike. The order of badges follows vulnerabilitySeverities, not the counts.
 */
import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { vulnerabilitySeverities } from "#dashboards/registries/contracts.ts";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { getTotal, type SeverityCounts, severityColors } from "../severities.ts";

export const SeverityBadge = ({ severity }: { readonly severity: string }) => (
  <Badge
    label={severity}
    expandable={false}
    $className={["SeverityBadge", severity.toLowerCase()]}
  />
);

/** How many findings there are of each severity: "2 1 0 4" */
export const SeveritySummary = ({
  counts,
  of: things = "vulnerabilities",
}: {
  readonly counts: SeverityCounts;
  readonly of?: string | undefined;
}) => {
  // Severities without findings get no badge. Counts of CRITICAL 2, HIGH 0 and LOW 4 leave
  // CRITICAL and LOW, in the order of vulnerabilitySeverities.
  const found = vulnerabilitySeverities.filter((severity) => counts[severity] > 0);
  // The badges show bare numbers, so the tooltip has to say what they count: "2 critical, 4 low",
  // followed by the noun from `of`.
  const label = found.map((severity) => `${counts[severity]} ${severity.toLowerCase()}`).join(", ");

  return getTotal(counts) === 0 ? (
    <Span $color="success">No {things}</Span>
  ) : (
    <Span $flex={{ gap: "xxs" }} title={`${label} ${things}`}>
      {found.map((severity) => (
        <Badge
          key={severity}
          label={counts[severity]}
          expandable={false}
          aria-label={`${counts[severity]} ${severity.toLowerCase()}`}
          $className={["SeverityBadge", severity.toLowerCase()]}
        />
      ))}
    </Span>
  );
};

/** Which colour stands for which severity. */
export const VulnerabilitiesLegend = (props: ComponentProps<typeof Div>) => (
  <Div $flex={{ gap: "xs", verticalAlign: "center", wrap: true }} {...props}>
    {vulnerabilitySeverities.map((severity) => (
      <SeverityBadge key={severity} severity={severity} />
    ))}
  </Div>
);

/**
 * The rule for a severity begins with `&`, so it has to stay nested inside .SeverityBadge. An
 * entry for CRITICAL becomes `&.critical` with its background.
 */
export const severitiesStylesheet = asStylesheet({
  id: "dashboards/security/page/severities.css",
  css: `
@layer components {
  .SeverityBadge {
    flex: none;
    min-width: 20px;
    color: white;
    font-weight: 600;
    text-align: center;
${Object.entries(severityColors)
  .map(([severity, color]) => `    &.${severity.toLowerCase()} { background: ${color} }`)
  .join("\n")}
  }
}
`,
});
