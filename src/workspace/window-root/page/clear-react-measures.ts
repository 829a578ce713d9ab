import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";

/** The measures that the page keeps, those from before included. */
export const performanceMeasuresInjectable = make("react-application-performance-measures", () => ({
  observe: (callback: (measures: readonly PerformanceMeasure[]) => void) => {
    const observer = new PerformanceObserver((list) =>
      callback(list.getEntries() as PerformanceMeasure[]),
    );
    observer.observe({ type: "measure", buffered: true });

    return () => observer.disconnect();
  },
  clear: (name: string) => performance.clearMeasures(name),
}));

/** React's development build leaves a measure of each rendering, and the page would keep them all. */
export const clearReactPerformanceTrackMeasuresInjectable = getInjectable({
  id: "clear-react-performance-track-measures",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const { observe, clear } = di.inject(performanceMeasuresInjectable);

    return {
      run: () => {
        // For as long as there is a page.
        observe((measures) => {
          for (const name of new Set(measures.filter(isOfReact).map((measure) => measure.name))) {
            clear(name);
          }
        });
      },
    };
  },
});

const isOfReact = ({ detail }: PerformanceMeasure) => {
  const { track, trackGroup } = detail?.devtools ?? {};

  return track === "Components ⚛" || trackGroup === "Scheduler ⚛";
};
