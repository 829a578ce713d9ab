const factorsBySuffix: Readonly<Record<string, number>> = {
  n: 1e-9,
  u: 1e-6,
  m: 1e-3,
  "": 1,
  k: 1e3,
  M: 1e6,
  G: 1e9,
  T: 1e12,
  P: 1e15,
  E: 1e18,
};

/** A CPU quantity of Kubernetes in cores: `cpuUnitsToNumber("100m")` is 0.1. */
export const cpuUnitsToNumber = (text: string): number | undefined => {
  const [, number = "", suffix = ""] =
    /^([+-]?[\d.]+(?:e[+-]?\d+)?)([EinumkKMGTP]*)$/.exec(text) ?? [];
  // Before it is divided, so that halves stay exact: 1005m is 1.01 cores.
  const hundredths = Number.parseFloat(number) * 100 * (factorsBySuffix[suffix] ?? Number.NaN);

  return Number.isNaN(hundredths) ? undefined : Math.round(hundredths) / 100;
};

const binarySuffixes = "KMGTPE";

/** Any quantity of Kubernetes, as exact as it is written: `quantityToNumber("512Mi")` is 536870912. */
export const quantityToNumber = (text: string): number | undefined => {
  const [, number = "", binarySuffix, suffix = ""] =
    /^([+-]?[\d.]+(?:[eE][+-]?\d+)?)(?:([KMGTPE])i|([numkMGTPE]?))$/.exec(text) ?? [];
  const factor = binarySuffix
    ? 1_024 ** (binarySuffixes.indexOf(binarySuffix) + 1)
    : (factorsBySuffix[suffix] ?? Number.NaN);
  const value = Number.parseFloat(number) * factor;

  return Number.isNaN(value) ? undefined : value;
};

/** As exactly as it matters: `formatCores(0.25)` is "0.250". */
export const formatCores = (cores: number): string => {
  const digits = cores < 10 ? 3 : cores < 100 ? 2 : 1;

  return cores === 0 ? "0" : cores.toFixed(digits);
};

const metricSuffixes = "kmgtq";

/** A number with a suffix for its thousands, in either case: `metricUnitsToNumber("1.5M")`. */
export const metricUnitsToNumber = (text: string): number | undefined => {
  const thousands = metricSuffixes.indexOf(text.slice(-1).toLowerCase()) + 1;
  const number = Number.parseFloat(text) * 1_000 ** thousands;

  return Number.isNaN(number) ? undefined : wholePartOf(number);
};

const binaryUnits = ["B", "KiB", "MiB", "GiB", "TiB", "PiB"] as const;

/** The first size in a text in bytes. Reads binary suffixes only: "1Gi" has 1024 ** 3, "1G" has 1. */
export const unitsToBytes = (text: string): number | undefined => {
  const [, number, unit] = /(\d+(?:\.\d+)?)(B|[KMGTP]i)?/.exec(text) ?? [];

  if (number === undefined) {
    return undefined;
  }

  if (unit === undefined) {
    return Number(number);
  }

  const exponent = binaryUnits.findIndex((each) => each.startsWith(unit));

  return wholePartOf(Number(number) * 1_024 ** exponent);
};

export type BytesFormat = { readonly precision?: number };

/** `bytesToUnits(1536)` is "1.5KiB". */
export const bytesToUnits = (bytes: number, { precision = 1 }: BytesFormat = {}): string => {
  if (bytes === 0) {
    return "0";
  }

  if (bytes < 0 || !Number.isFinite(bytes)) {
    return "N/A";
  }

  const exponent = Math.max(
    binaryUnits.findLastIndex((_, each) => bytes >= 1_024 ** each),
    0,
  );

  return `${(bytes / 1_024 ** exponent).toFixed(precision)}${binaryUnits[exponent]}`;
};

/** `parseAndFormatBytes("1024Ki")` is "1.0MiB". */
export const parseAndFormatBytes = (text: string, format?: BytesFormat): string | undefined => {
  const bytes = unitsToBytes(text);

  return bytes === undefined ? undefined : bytesToUnits(bytes, format);
};

/** Takes what lies within a twentieth below a whole number for an inexact result, and rounds it up. */
const wholePartOf = (number: number) => Math.trunc(Number(number.toFixed(1)));
