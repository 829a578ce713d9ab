/*
 * Turns the scan states of images into the data of charts. Counts are gathered per status or
 * severity, paired with a label and a color as slices, and toChartData makes the parallel arrays
 * that a chart takes.
 */
import { countBy, sum } from "es-toolkit";
import { provide } from "#core/container/injectable.ts";
import { vulnerabilitySeverities } from "#dashboards/registries/contracts.ts";
import type { ChartData } from "#ui/components/charts/chart.tsx";
import {
  getExposedSecretsChartDataInjectionToken,
  getImageChartDataInjectionToken,
} from "./contracts.ts";
import type { ScanStatus } from "./oci-image.ts";
import { type SeverityCounts, severityColors, sumCounts } from "./severities.ts";

type Slice = readonly [label: string, count: number, color: string];

/** Nothing is drawn of what there is none of. */
const toChartData = (slices: readonly Slice[]): ChartData => {
  // Filtered once, before the arrays are made, so that labels, data, colors and tooltips keep the
  // same index for a slice.
  const shown = slices.filter(([, count]) => count > 0);

  return {
    labels: shown.map(([label, count]) => `${label}: ${count}`),
    datasets: [
      {
        data: shown.map(([, count]) => count),
        backgroundColor: shown.map(([, , color]) => color),
        tooltipLabels: shown.map(
          ([label, count]) =>
            (share) =>
              `${label}: ${count} (${share})`,
        ),
      },
    ],
  };
};

/**
 * Slices of zero are already left out, so an empty chart has a dataset without numbers, whose sum
 * is 0.
 */
export const isEmptyChartData = ({ datasets }: ChartData): boolean =>
  sum(datasets.flatMap(({ data }) => data as readonly number[])) === 0;

const fromCounts = (counts: SeverityCounts) =>
  toChartData(
    vulnerabilitySeverities.map((severity) => [
      severity,
      counts[severity],
      severityColors[severity],
    ]),
  );

/**
 * Gives the order of the slices too. A status that is not listed here would be missing from the
 * chart without notice.
 */
const statuses: readonly (readonly [ScanStatus, label: string, color: string])[] = [
  ["scanned", "Scanned", "#3d90ce"],
  ["unknown", "Not scanned", "#80868c"],
  ["unreadable", "Could not be read", "#ff9800"],
  ["loading", "Loading", "#b8bec4"],
  ["scanning", "Scanning", "#b8bec4"],
];

export const getImageChartDataInjectable = provide(
  getImageChartDataInjectionToken,
  () => (images) => {
    const states = images.map((image) => image.vulnerabilities.get());
    const ofStatus = countBy(states, ({ status }) => status);
    // Results and vulnerabilities count scanned images alone. Of two scanned images and one that
    // is loading, the status chart shows "Scanned: 2" and "Loading: 1", and the results add up to
    // 2.
    const scanned = states.filter(({ status }) => status === "scanned");
    // An image counts once here, under its highest severity, or as "clean" if it has none. The
    // vulnerabilities below add up the findings instead, so one image can count there many times.
    const ofSeverity = countBy(scanned, ({ highestSeverity }) => highestSeverity ?? "clean");

    return {
      status: toChartData(
        statuses.map(([status, label, color]) => [label, ofStatus[status] ?? 0, color]),
      ),
      results: toChartData([
        ...vulnerabilitySeverities.map(
          (severity): Slice => [severity, ofSeverity[severity] ?? 0, severityColors[severity]],
        ),
        ["Clean", ofSeverity.clean ?? 0, "#4caf50"],
      ]),
      vulnerabilities: fromCounts(sumCounts(scanned.map(({ counts }) => counts))),
    };
  },
);

export const getExposedSecretsChartDataInjectable = provide(
  getExposedSecretsChartDataInjectionToken,
  () => (images) => fromCounts(sumCounts(images.map((image) => image.exposedSecrets.get().counts))),
);
