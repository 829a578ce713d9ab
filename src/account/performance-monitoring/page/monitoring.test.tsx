/*
 * Starts and stops the monitoring once per case with a fake PerformanceObserver and looks at what
 * reaches telemetry. Telemetry is switched on in every case, so the build and the claims alone
 * decide whether a report is sent. The stop follows at once, long before the interval of half an
 * hour, which leaves the closing report as the one to expect.
 */
import { observable } from "mobx";
import { expect, it, vi } from "vitest";
import { ostrelIdDecodedTokenInjectionToken } from "#core/account/contracts.ts";
import { isProductionInjectable } from "#core/platform/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  tellTelemetryInjectionToken,
} from "#core/telemetry/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import { performanceMonitoringRendererFeature } from "./feature.ts";
import { rendererPerformanceMonitoringLifecycleInjectable } from "./monitoring.ts";

/** Tells of tasks as long as these, in milliseconds. */
const stubTasks = (...durations: readonly number[]) =>
  vi.stubGlobal(
    "PerformanceObserver",
    class {
      readonly #tell: (entries: { readonly getEntries: () => readonly object[] }) => void;

      constructor(tell: never) {
        this.#tell = tell;
      }

      /**
       * Tells its tasks synchronously, so the count is complete before the tracker's start
       * returns.
       */
      observe() {
        this.#tell({ getEntries: () => durations.map((duration) => ({ duration })) });
      }

      disconnect() {}
    },
  );

it.each([
  ["production", { sub: "anna" }, [{ slowTaskCount: 1, reportReason: "app-close" }]],
  ["production", undefined, []],
  ["development", { sub: "anna" }, []],
])(
  "counts the tasks that make a window stand still, in %s for %j",
  async (build, claims, reports) => {
    const di = getRendererDiForUnitTesting({
      additionalFeatures: [performanceMonitoringRendererFeature],
    });
    const tellTelemetry = vi.fn();
    // 199 lies just under the threshold of 200 and 200 meets it, so one of the two counts. The
    // global must be replaced before the lifecycle starts, since the tracker looks it up then.
    stubTasks(199, 200);
    substitute(di, isProductionInjectable, build === "production");
    substitute(di, isTelemetryEnabledInjectionToken, async () => true);
    substitute(di, isTelemetryEnabledReactiveInjectionToken, observable.box(true) as never);
    substitute(di, ostrelIdDecodedTokenInjectionToken, observable.box(claims) as never);
    substitute(di, tellTelemetryInjectionToken, tellTelemetry);

    const stop = await di.inject(rendererPerformanceMonitoringLifecycleInjectable)();
    await stop();

    // Arrays match only if they are equally long, so an empty list proves that nothing was sent.
    // Duration and timestamp vary from run to run and are left out of the expectation.
    expect(tellTelemetry.mock.calls.map(([{ params }]) => params)).toMatchObject(reports);
  },
);
