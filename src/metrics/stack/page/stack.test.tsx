/*
 * Checks the install operation against a cluster that is played by substitutes, and the manifests
 * by rendering them. The first half runs the real operations in a container and looks at what
 * would be applied or told to the user. The second half fills in the templates, parses the YAML
 * and looks at the objects that come out.
 */
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { handlebars } from "#core/utilities/parsers/handlebars.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  StatefulSet,
  statefulSetApiInjectionToken,
} from "#kube/kinds/stateful-set/stateful-set.ts";
import {
  StorageClass,
  storageClassApiInjectionToken,
} from "#kube/kinds/storage-class/storage-class.ts";
import { resourceStackInjectionToken } from "#kube/manifests/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { defaultStackValues, type StackValues, stackManifests } from "./manifests.ts";
import * as operations from "./operations.ts";

const getValues = (prometheus: boolean, others: boolean): StackValues => ({
  ...defaultStackValues,
  prometheus: { enabled: prometheus },
  kubeStateMetrics: { enabled: others },
  nodeExporter: { enabled: others },
});

/**
 * The substitutes have to be in place before the last step, since injecting the operation already
 * fetches the APIs that it uses. With nothing installed, the lookup gives an error, which the
 * operation takes as absence.
 */
const start = (installed: StatefulSet | undefined, storageClasses: readonly StorageClass[]) => {
  const di = createContainer("window");
  registerFeature(
    di,
    getFeature({
      id: "stack",
      register: (feature) => registerInjectablesFromModules(feature, [operations]),
    }),
  );
  // Typed loosely so that a test can have it answer with an error, and so that its arguments can
  // be read by position.
  const apply = vi.fn(async (..._: readonly unknown[]) => result.ok("applied") as object);
  const showError = vi.fn();
  substitute(di, statefulSetApiInjectionToken, {
    getV2: async () => (installed ? result.ok(installed) : result.error("not found")),
  } as never);
  substitute(di, storageClassApiInjectionToken, {
    listV2: async () => result.ok(storageClasses),
  } as never);
  substitute(di, resourceStackInjectionToken, { kubectlApplyResources: apply } as never);
  substitute(di, logErrorInjectionToken, () => {});
  substitute(di, showErrorNotificationInjectionToken, showError);

  return {
    apply,
    showError,
    install: di.inject(operations.installOstrelMetricsInjectable, "some-cluster"),
  };
};

const defaultClass = new StorageClass({
  metadata: { annotations: { "storageclass.beta.kubernetes.io/is-default-class": "true" } },
});
const getStatefulSet = (volumeClaimTemplates: readonly object[]) =>
  new StatefulSet({ spec: { volumeClaimTemplates } });

// The storage classes count only while nothing is installed. After that the number of claim
// templates decides: none gives false in spite of a default class, and one gives true without any
// class.
it.each([
  ["a volume where the cluster gives one by itself", undefined, [defaultClass], true],
  ["none where it does not", undefined, [new StorageClass({})], false],
  ["still none once it runs without", getStatefulSet([]), [defaultClass], false],
  ["still its volume once it has one", getStatefulSet([{}]), [], true],
])("gives Prometheus %s", async (_, installed, storageClasses, enabled) => {
  const { install, apply } = start(installed, storageClasses);

  expect(await install(getValues(true, true))).toBe("applied");
  // The second argument holds the completed values. The size shows that setting enabled leaves the
  // other defaults for the volume as they were.
  expect(apply.mock.calls[0]?.[1]).toMatchObject({ persistence: { enabled, size: "20Gi" } });
});

it("tells the user when the cluster refuses", async () => {
  const { install, apply, showError } = start(undefined, []);
  apply.mockResolvedValue(result.error("forbidden"));

  expect(await install(getValues(true, true))).toBe("");
  expect(showError).toHaveBeenCalledWith("Failed to install ostrel metrics: forbidden", {
    clusterId: "some-cluster",
  });
});

/**
 * Compiling gives a result with a function, which gives a result again, hence two unwrappings. A
 * manifest that is switched off leaves only whitespace, and is dropped before the YAML is parsed.
 */
const render = (values: StackValues) =>
  stackManifests
    .map(({ contents }) => unwrapResult(unwrapResult(handlebars.compile(contents))(values)).trim())
    .filter(Boolean)
    .map(
      (text) => unwrapResult(yaml.parse(text)) as { kind: string; data?: Record<string, string> },
    );

it("brings only what is switched on, with what it needs to run", () => {
  const kinds = render(getValues(true, false)).map(({ kind }) => kind);

  expect(kinds).toContain("StatefulSet");
  expect(kinds).not.toContain("DaemonSet");
  expect(kinds).not.toContain("Deployment");
  expect(render(getValues(false, false)).map(({ kind }) => kind)).not.toContain("StatefulSet");
});

it("sends alerts only where somebody takes them", () => {
  // The configuration is YAML within YAML, so it's parsed a second time. The index counts rendered
  // manifests in their order, so it has to change if another comes before the config map.
  const getConfiguration = (alertManagers: StackValues["alertManagers"]) =>
    unwrapResult(
      yaml.parse(
        render({ ...getValues(true, true), alertManagers })[1]?.data?.["prometheus.yaml"] ?? "",
      ),
    );

  // Null must leave out the whole block, not write an empty one, while two addresses become two
  // targets of a single entry.
  expect(getConfiguration(null)).not.toHaveProperty("alerting");
  expect(getConfiguration(["a:1", "b:2"])).toMatchObject({
    alerting: { alertmanagers: [{ static_configs: [{ targets: ["a:1", "b:2"] }] }] },
  });
});
