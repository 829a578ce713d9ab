import { mapValues, pickBy } from "es-toolkit";
import { isDefined } from "#core/utilities/values/defined.ts";

// What is measured over time, in the form in which Prometheus answers a query over a range

/** In seconds, and in milliseconds once normalised. Values are decimal texts, "NaN" included; filled ones are 0. */
export type Sample = [time: number, value: string | number];

export type Series = {
  readonly metric: Readonly<Record<string, string>>;
  values: Sample[];
};

export type RangeAnswer = {
  readonly status: string;
  readonly data: { readonly resultType: string; readonly result: Series[] };
};

/** The answers to several queries, by their names. */
export type MetricsMap = Readonly<Record<string, RangeAnswer | undefined>>;

/** In seconds. The last so many of them, or from one time to another. */
type DynamicRequest = {
  readonly range: number;
  readonly step: number;
  readonly namespace?: string | undefined;
};
type SpecificRequest = {
  readonly start: number;
  readonly end: number;
  readonly step: number;
  readonly namespace?: string | undefined;
};
export type RangeParameters = DynamicRequest | SpecificRequest;

export const isDynamicRequest = (request: RangeParameters): request is DynamicRequest =>
  "range" in request;

export const isSpecificRequest = (request: RangeParameters): request is SpecificRequest =>
  "start" in request;

/**
 * Ends the last so many seconds with the minute that is over, or with the step that is, if that is shorter. Whoever
 * draws several series together asks for all of them with the same one, so that their samples are of the same times.
 */
export const toSpecificRequest = (request: RangeParameters): SpecificRequest => {
  if (isSpecificRequest(request)) {
    return request;
  }

  const { range, step, namespace } = request;
  const unit = Math.min(step, 60);
  const end = Math.floor(Date.now() / 1_000 / unit) * unit;

  return { start: end - range, end, step, namespace };
};

/** How many seconds lie between the samples that are asked for. */
export const getStep = (range: number): number => range / (range === 3_600 ? 60 : 120);

export const getDefaultXScaleFromTimeRange = (range: number) => {
  const now = Date.now();

  return { suggestedMin: now - range * 1_000, suggestedMax: now };
};

const minute = 60_000;
const toWholeMinute = (time: number) => Math.floor(time / minute) * minute;

/**
 * Makes an answer ready to be drawn: its times become milliseconds, and where nothing was measured stands 0.
 * It changes the answer, so give it each one once.
 */
export const normalizeMetrics = (
  answer: RangeAnswer | undefined,
  frames = 60,
  range = 3_600,
): RangeAnswer => {
  const result = answer?.data?.result;

  if (!answer || !result) {
    return { status: "", data: { resultType: "", result: [{ metric: {}, values: [] }] } };
  }

  if (result.length === 0) {
    result.push({ metric: {}, values: [] });

    return answer;
  }

  for (const series of result) {
    series.values = series.values.map(([time, value]) => [time * 1_000, value]);

    if (frames > 0 && series.values.length > 0) {
      series.values = fill(series.values, frames, (range / frames / 60) * minute);
    }
  }

  return answer;
};

const fill = (samples: readonly Sample[], frames: number, step: number): Sample[] => {
  const first = toWholeMinute(samples[0]?.[0] ?? 0);
  const gap = toWholeMinute(Date.now()) - step - first;
  const filled = [...samples];

  if (gap > 0 && gap / minute !== samples.length) {
    const measured = new Set(samples.map(([time]) => toWholeMinute(time)));

    for (let time = first + step; time <= first + gap; time += step) {
      if (!measured.has(time)) {
        filled.push([time, 0]);
      }
    }

    filled.sort(([one], [other]) => one - other);
  }

  const missing = Math.max(frames - filled.length, 0);
  const before = Array.from(
    { length: missing },
    (_, index): Sample => [first - (missing - index) * step, 0],
  );

  return [...before, ...filled];
};

/** The sum of all series. Prometheus tells of some things for each node, also where it is asked for all. */
export const sumSeries = (answer: RangeAnswer): RangeAnswer => {
  const { result } = answer.data;

  if (result.length < 2) {
    return answer;
  }

  const sums = new Map<number, number>();

  for (const [time, value] of result.flatMap(({ values }) => values)) {
    sums.set(time, (sums.get(time) ?? 0) + Number(value));
  }

  const values = [...sums].toSorted(([one], [other]) => one - other) as Sample[];

  return { ...answer, data: { ...answer.data, result: [{ metric: {}, values }] } };
};

export const isMetricsEmpty = (metrics: MetricsMap): boolean =>
  Object.values(metrics).every((answer) => !answer?.data?.result?.length);

/** The latest value of each query's first series. */
export const getMetricLastPoints = (metrics: MetricsMap): Readonly<Record<string, number>> =>
  pickBy(
    mapValues(metrics, (answer) => {
      const last = answer?.data?.result?.[0]?.values?.at(-1);

      return last && Number(last[1]);
    }),
    isDefined,
  ) as Record<string, number>;

/** The series of one item, out of answers that hold one for each. They stay as they are. */
export const getItemMetrics = (
  metrics: MetricsMap | undefined,
  itemName: string,
): MetricsMap | undefined =>
  metrics &&
  mapValues(metrics, (answer) => {
    if (!answer?.data?.result) {
      return answer;
    }

    const series = answer.data.result.find(({ metric }) => Object.values(metric)[0] === itemName);

    return {
      ...answer,
      data: { ...answer.data, result: series ? [structuredClone(series)] : [] },
    };
  });
