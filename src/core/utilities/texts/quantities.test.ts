/*
 * Fixes how differently the readers of quantities treat the same kind of text. CPU amounts are
 * rounded to hundredths, general ones are not, metric numbers ignore case, and byte sizes know
 * binary suffixes only. Unreadable text gives undefined.
 */
import { describe, expect, it } from "vitest";
import {
  bytesToUnits,
  cpuUnitsToNumber,
  metricUnitsToNumber,
  parseAndFormatBytes,
  quantityToNumber,
  unitsToBytes,
} from "./quantities.ts";

describe("quantities", () => {
  // "1005m" becomes 100.5 hundredths, rounded to 101 and so 1.01; "500u" is 0.05 hundredths and
  // rounds to 0. "1Ki" fits the pattern but has no factor, hence undefined.
  it.each([
    ["100m", 0.1],
    ["1500m", 1.5],
    ["1005m", 1.01],
    ["2", 2],
    ["500u", 0],
    ["250000000n", 0.25],
    ["1k", 1_000],
    ["2T", 2_000_000_000_000],
    ["1e3", 1_000],
    ["-1.2.3", -1.2],
    ["1Ki", undefined],
    ["1mm", undefined],
    ["abc", undefined],
    ["", undefined],
    [".", undefined],
  ])("reads %j as %s cores", (text, cores) => {
    expect(cpuUnitsToNumber(text)).toBe(cores);
  });

  it.each([
    ["1m", 0.001],
    ["140126113n", 0.140126113],
    ["512Mi", 536_870_912],
    ["1Ei", 1_024 ** 6],
    ["500M", 500_000_000],
    ["12e6", 12_000_000],
    ["110", 110],
    ["1mi", undefined],
    ["", undefined],
  ])("reads %j as the quantity %s", (text, number) => {
    expect(quantityToNumber(text)).toBe(number);
  });

  // 1.001 * 1,000 falls just short of 1,001 in floating point, so plain truncation would give
  // 1,000.
  it.each([
    ["2k", 2_000],
    ["1.5M", 1_500_000],
    ["1.001k", 1_001],
    ["3t", 3e12],
    ["7", 7],
    ["many", undefined],
    ["", undefined],
  ])("reads %j as the metric number %s", (text, number) => {
    expect(metricUnitsToNumber(text)).toBe(number);
  });

  // The first number is found anywhere in the text. Without a known unit it is returned as it
  // stands, so "64.5" keeps its fraction and "1G" is 1.
  it.each([
    ["128Mi", 134_217_728],
    ["1.5Ki", 1_536],
    ["1.5KiB", 1_536],
    ["12B", 12],
    ["64", 64],
    ["64.5", 64.5],
    ["1G", 1],
    ["size: 2Gi", 2_147_483_648],
    ["Gi", undefined],
  ])("reads %j as %s bytes", (text, bytes) => {
    expect(unitsToBytes(text)).toBe(bytes);
  });

  // Below one byte the unit stays "B", and beyond the last unit the number grows instead: 1,024 **
  // 6 is "1024.0PiB".
  it.each([
    [0, "0"],
    [-1, "N/A"],
    [Number.NaN, "N/A"],
    [Number.POSITIVE_INFINITY, "N/A"],
    [0.5, "0.5B"],
    [1_023, "1023.0B"],
    [1_024, "1.0KiB"],
    [1_536, "1.5KiB"],
    [1_024 ** 5, "1.0PiB"],
    [1_024 ** 6, "1024.0PiB"],
  ])("writes %d bytes as %s", (bytes, text) => {
    expect(bytesToUnits(bytes)).toBe(text);
  });

  it("writes bytes as precisely as asked", () => {
    expect(bytesToUnits(1_048_576, { precision: 3 })).toBe("1.000MiB");
    expect(parseAndFormatBytes("1024Ki", { precision: 0 })).toBe("1MiB");
    expect(parseAndFormatBytes("1024Ki")).toBe("1.0MiB");
    expect(parseAndFormatBytes("none")).toBeUndefined();
  });
});
