import { expect, it, vi } from "vitest";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { Application } from "#kube/kinds/application/application.ts";
import type { LoadedApplications } from "#kube/kinds/application/application-store.ts";
import { substitute } from "#testing/overrides.ts";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import { reportApplicationsInjectable } from "./application-report.ts";
import { telemetryUseCasesFeature } from "./feature.ts";

const shop = new Application({
  metadata: { uid: "some-uid", name: "shop", application: "secret-shop" },
  spec: {},
} as never);

const getWorkload = (labels: object) => ({ metadata: { labels } });

it("tells how many workloads have labels, and never which applications there are", async () => {
  const di = getRendererDiForUnitTesting({ additionalFeatures: [telemetryUseCasesFeature] });
  const tellTelemetry = vi.fn();
  substitute(di, tellTelemetryInjectionToken, tellTelemetry);
  substitute(di, delayInjectionToken, async () => {});
  const report = () =>
    di.inject(reportApplicationsInjectable)({
      clusterId: "prod",
      applications: [shop],
      workloads: [getWorkload({ "app.kubernetes.io/name": "shop" }), getWorkload({})],
    } as unknown as LoadedApplications);

  await report();
  await report();

  const params = tellTelemetry.mock.calls.map(([event]) => event.params);
  expect(params[0]).toMatchObject({
    count: 1,
    workloadCount: 2,
    workloadsWithNameLabel: 0.5,
    workloadsWithVersionLabel: 0,
  });
  expect(params[1]).toMatchObject({ name: expect.stringMatching(/^[\da-f]{64}$/) });
  // The same application can be told again, but not by who knows its name.
  expect(params[3]).toEqual(params[1]);
  expect(JSON.stringify(params)).not.toMatch(/shop|some-uid/);
});
