import { expect, it } from "vitest";
import { AnalysisRun, describeArgumentValue, getMetricProvider } from "./analyses.ts";
import { Application, ApplicationSet } from "./argo-cd.ts";
import { ArgoCluster, ArgoRepository } from "./argo-secrets.ts";
import { Experiment } from "./experiment.ts";
import { Rollout } from "./rollout.ts";

const metadata = { name: "web", namespace: "argocd" };

it("reads the sources of an application wherever they stand", () => {
  const source = { repoURL: "https://git.example.com/web", targetRevision: "v1" };
  const single = new Application({ metadata, spec: { source, sources: [] } });
  const none = new Application({ metadata });

  expect([single.getSources(), single.getTargetRevision()]).toEqual([[source], "v1"]);
  expect([none.getSources(), none.getTargetRevision()]).toEqual([[], "HEAD"]);
});

it("lists what an application has, and knows whether something is being done with it", () => {
  const application = new Application({
    metadata,
    status: {
      resources: [{ kind: "Service", version: "v1", name: "web" }, { kind: "Pod" }],
      operationState: { finishedAt: "2027-01-01T00:00:00Z" },
    },
  });

  expect(application.getManagedResources()).toMatchObject([{ name: "web", apiVersion: "v1" }]);
  expect(application.isOperationInProgress()).toBe(false);
  expect(
    new Application({ metadata, status: { operationState: {} } }).isOperationInProgress(),
  ).toBe(true);
});

const toSecret = (data: Readonly<Record<string, string>>) => ({
  metadata: { ...metadata, annotations: { "last-applied": JSON.stringify(data) } },
  data: Object.fromEntries(
    Object.entries(data).map(([key, value]) => [key, Buffer.from(value).toString("base64")]),
  ),
});

it("reads repositories and clusters out of secrets, and keeps nothing secret of these", () => {
  const repository = new ArgoRepository(
    toSecret({ name: "", url: "https://bot:hidden@git.example.com/küche", password: "hidden" }),
  );
  const cluster = new ArgoCluster(
    toSecret({ name: "eu", server: "https://eu.example.com", config: "hidden" }),
  );

  expect([repository.getRepoName(), repository.getRepoType(), repository.getUrl()]).toEqual([
    "web",
    "git",
    "https://git.example.com/küche",
  ]);
  expect([cluster.getClusterName(), cluster.getServer()]).toEqual(["eu", "https://eu.example.com"]);
  expect(JSON.stringify([cluster, repository.metadata, repository.data?.password])).not.toContain(
    Buffer.from("hidden").toString("base64"),
  );
  expect(JSON.stringify([cluster, repository])).not.toContain("hidden");
});

const steps = [{ setWeight: 20 }, { pause: {} }, { setWeight: 50 }, { pause: {} }];

it.each([
  [20, 1, {}],
  [50, 2, {}],
  [100, 4, {}],
  [0, 2, { abort: true }],
])("gives a new version %i%% of the traffic at step %i", (weight, currentStepIndex, status) => {
  const spec = { strategy: { canary: { steps } } };
  const rollout = new Rollout({ metadata, spec, status: { currentStepIndex, ...status } });

  expect(rollout.getSetWeight()).toBe(weight);
  expect(rollout.hasStepsRemaining()).toBe(currentStepIndex < 4);
});

it("has no steps where two versions run beside each other", () => {
  const rollout = new Rollout({ metadata, spec: { strategy: { blueGreen: {} } } });

  expect([rollout.getSteps(), rollout.getCurrentStepIndex(), rollout.getSetWeight()]).toEqual([
    [],
    undefined,
    undefined,
  ]);
  expect(new Rollout({ metadata }).getStrategyName()).toBeUndefined();
});

const unobserved = "waiting for rollout spec update to be observed";
const unpausing = "waiting for rollout to unpause";

it.each([
  ["Healthy", undefined, { observedGeneration: "4", message: "" }],
  ["Progressing", unobserved, { observedGeneration: "3" }],
  ["Progressing", unobserved, { observedGeneration: "" }],
  ["Healthy", undefined, {}],
  ["Progressing", unpausing, { observedGeneration: 4, controllerPause: true }],
  ["Healthy", undefined, { controllerPause: true, pauseConditions: [{ reason: "Step" }] }],
])("is %s: %s", (phase, message, status) => {
  const rollout = new Rollout({
    metadata: { ...metadata, generation: 4 },
    status: { phase: "Healthy", ...status },
  });

  expect([rollout.getPhase(), rollout.getMessage()]).toEqual([phase, message]);
});

it("knows the analyses that run, and how experiments do", () => {
  const rollout = new Rollout({
    metadata,
    status: {
      canary: { currentStepAnalysisRunStatus: { name: "" } },
      blueGreen: { prePromotionAnalysisRunStatus: { name: "pre" } },
    },
  });
  const experiment = new Experiment({ metadata, spec: { templates: [{ name: "old" }] } });
  const run = new AnalysisRun({ metadata });

  expect(rollout.getCurrentAnalysisRuns()).toEqual([{ name: "pre" }]);
  expect(experiment.getTemplates()).toMatchObject([{ desiredReplicas: 1, readyReplicas: 0 }]);
  expect([run.getPhase(), run.isCompleted()]).toEqual(["Pending", false]);
  expect(new AnalysisRun({ metadata, status: { phase: "Error" } }).isCompleted()).toBe(true);
});

it("describes arguments and metrics, also where something is missing", () => {
  const secretKeyRef = { name: "prometheus", key: "token" };

  expect(describeArgumentValue({ value: "", valueFrom: { secretKeyRef } })).toBe("");
  expect(describeArgumentValue({ valueFrom: { secretKeyRef } })).toBe("secret prometheus/token");
  expect(describeArgumentValue({ valueFrom: { fieldRef: { fieldPath: "metadata.name" } } })).toBe(
    "field metadata.name",
  );
  expect(describeArgumentValue({})).toBeUndefined();
  expect(getMetricProvider({ provider: { web: {} } })).toBe("web");
  expect(getMetricProvider({})).toBeUndefined();
  expect(new ApplicationSet({ metadata }).getTemplateSource()).toBeUndefined();
  expect(
    new ApplicationSet({
      metadata,
      spec: { generators: [{ git: {}, selector: {} }, { list: {} }] },
    }).getGeneratorTypes(),
  ).toEqual(["git", "selector", "list"]);
});
