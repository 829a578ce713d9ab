/*
 * Ranks, counts and adds up findings by severity. The counting functions return records with a
 * number for every severity, so that one without findings reads 0 and sums need no check for gaps.
 */
import { type Severity, vulnerabilitySeverities } from "#dashboards/registries/contracts.ts";

export type SeverityCounts = Readonly<Record<Severity, number>>;

export const noFindings: SeverityCounts = { CRITICAL: 0, HIGH: 0, MEDIUM: 0, LOW: 0, UNKNOWN: 0 };

/** The colours that severities have everywhere, on which white text can be read. */
export const severityColors = {
  CRITICAL: "#c2261d",
  HIGH: "#b3540b",
  MEDIUM: "#8a6a00",
  LOW: "#33689e",
  UNKNOWN: "#656b73",
} as const;

/** The higher the worse, and -1 for what is no severity. */
export const getSeverityRank = (severity: string): number => ranks[severity as Severity] ?? -1;

/**
 * UNKNOWN has rank 0, which `??` in getSeverityRank lets through, so it still sorts ahead of a
 * string that is no severity and gets -1.
 */
const ranks: Readonly<Record<Severity, number>> = {
  CRITICAL: 4,
  HIGH: 3,
  MEDIUM: 2,
  LOW: 1,
  UNKNOWN: 0,
};

/** Puts the worst first. */
export const compareFindings = (
  one: { readonly severity: string },
  other: { readonly severity: string },
): number => getSeverityRank(other.severity) - getSeverityRank(one.severity);

/**
 * Takes the first severity with a count above 0, so the result depends on the order of
 * vulnerabilitySeverities. Undefined when every count is 0.
 */
export const getHighestSeverity = (counts: SeverityCounts): Severity | undefined =>
  vulnerabilitySeverities.find((severity) => counts[severity] > 0);

export const countSeverities = (findings: readonly { readonly severity: string }[]) => {
  // A copy, because noFindings is shared and must keep its zeros.
  const counts: Record<Severity, number> = { ...noFindings };

  for (const { severity } of findings) {
    // Findings of CRITICAL, LOW and "NONE" give CRITICAL 1, LOW 1 and UNKNOWN 1.
    counts[severity in counts ? (severity as Severity) : "UNKNOWN"] += 1;
  }

  return counts;
};

export const sumCounts = (all: readonly SeverityCounts[]): SeverityCounts => {
  const sums: Record<Severity, number> = { ...noFindings };

  for (const counts of all) {
    for (const severity of vulnerabilitySeverities) {
      sums[severity] += counts[severity];
    }
  }

  return sums;
};

export const getTotal = (counts: SeverityCounts): number =>
  vulnerabilitySeverities.reduce((total, severity) => total + counts[severity], 0);
