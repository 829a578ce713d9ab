/*
 * Checks how answers of Prometheus are filled up, summed, split by item and given a time range.
 * The clock is faked before each test, because filling and ranges both count back from the current
 * time.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import {
  getItemMetrics,
  getMetricLastPoints,
  normalizeMetrics,
  type RangeAnswer,
  type Sample,
  sumSeries,
  toSpecificRequest,
} from "./contracts.ts";

/**
 * Twenty seconds past a full minute, so that rounding to minutes shows in the results.
 */
const now = Date.UTC(2027, 0, 1, 12, 30, 20);
const minute = 60_000;

beforeEach(() => void vi.useFakeTimers({ now }));
afterEach(() => void vi.useRealTimers());

/**
 * Labels follow the order of the arguments: the first series is of "pod-0", the second of "pod-1".
 */
const getAnswer = (...series: readonly Sample[][]): RangeAnswer => ({
  status: "success",
  data: {
    resultType: "matrix",
    result: series.map((values, index) => ({ metric: { pod: `pod-${index}` }, values })),
  },
});

it.each([
  { minutesAgo: 3, filledAfter: 2, filledBefore: 57 },
  { minutesAgo: 2, filledAfter: 0, filledBefore: 59 },
])(
  "fills up an hour around a sample of $minutesAgo minutes ago",
  ({ minutesAgo, filledAfter, filledBefore }) => {
    const time = now - minutesAgo * minute;
    const answer = getAnswer([[time / 1_000, "0.5"]]);

    // A sample of 12:27:20 counts for 12:27, and filling ends a minute before 12:30: 12:28 and
    // 12:29 follow it, and 57 zeros before it make 60. For 12:28:20, the gap of one minute equals
    // the number of samples, so nothing follows.
    const values = normalizeMetrics(answer).data.result[0]?.values ?? [];

    expect(values).toHaveLength(filledBefore + 1 + filledAfter);
    expect(values[filledBefore]).toEqual([time, "0.5"]);
    expect(values.filter(([, value]) => value === 0)).toHaveLength(filledBefore + filledAfter);
    // Sorting without a comparator compares texts, which is the numeric order here, as all times
    // have 13 digits.
    expect(values.map(([each]) => each)).toEqual(values.map(([each]) => each).toSorted());
  },
);

it("fills up nothing between the samples of a week", () => {
  const week = 7 * 24 * 3_600;
  const step = week / 120;
  const end = Math.floor(now / 1_000);
  const samples = Array.from(
    { length: 121 },
    (_, index): Sample => [end - week + index * step, "1"],
  );

  // Sixty frames make steps of 168 minutes, and the samples lie 84 minutes apart, so each step
  // meets a sample.
  const values = normalizeMetrics(getAnswer(samples), 60, week).data.result[0]?.values;

  expect(values?.filter(([, value]) => value === 0)).toEqual([]);
});

it("makes an empty series of an answer without any", () => {
  expect(normalizeMetrics(undefined)).toEqual({
    status: "",
    data: { resultType: "", result: [{ metric: {}, values: [] }] },
  });
  expect(normalizeMetrics(getAnswer()).data.result).toEqual([{ metric: {}, values: [] }]);
});

it("finds the metrics of one item after those of another", () => {
  const metrics = { cpuUsage: getAnswer([[1, "0.1"]], [[1, "0.2"]]), fsUsage: undefined };

  const last = ["pod-0", "pod-1", "pod-2"].map((name) =>
    getMetricLastPoints(getItemMetrics(metrics, name) ?? {}),
  );

  // The second value shows that series are found by label, not by place. A pod without series and
  // a query without an answer leave no entry, not a 0.
  expect(last).toEqual([{ cpuUsage: 0.1 }, { cpuUsage: 0.2 }, {}]);
});

it("sums up what was measured apart at the same time", () => {
  const answer = getAnswer(
    [
      [1, "1"],
      [2, "2"],
    ],
    [[2, "3"]],
  );

  // Time 2 is in both series and gives 2 + 3; time 1 is in one and keeps its value, as a number.
  expect(sumSeries(answer).data.result[0]?.values).toEqual([
    [1, 1],
    [2, 5],
  ]);
});

it("ends the last minutes now", () => {
  const end = Math.floor(now / 1_000);

  // Rounding goes by the shorter of the step and a minute: 20 seconds are a multiple of 5, so
  // nothing is cut off, while a step of 60 cuts off all 20.
  expect(toSpecificRequest({ range: 600, step: 5 })).toEqual({ start: end - 600, end, step: 5 });
  expect(toSpecificRequest({ range: 3_600, step: 60 })).toMatchObject({ end: end - 20 });
  // Of a week, the last hour counts as well.
  expect(toSpecificRequest({ range: 604_800, step: 5_040 })).toMatchObject({ end: end - 20 });
});
