/*
 * Tests the model behind the details of a release, with each request and notification replaced by
 * a mock. Before each test a new model is loaded from fresh dependencies, which answer with
 * success unless a test says otherwise. The tests then type, toggle, load and save in different
 * orders, and check which text survives, what is sent to the cluster and what the user is told.
 * Tests that stand for a page loaded anew create a second model on the same dependencies, because
 * the draft lives there.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { toHelmRelease, toUserSuppliedValues } from "./contracts.ts";
import { ReleaseDetailsModel, type ValuesDraft } from "./page/release-details-model.tsx";

const release = toHelmRelease({
  name: "web",
  namespace: "apps",
  revision: 1,
  updated: "2027-01-31T12:00:00Z",
  status: "deployed",
  chart: "nginx-15.0.0",
  chartName: "nginx",
  chartVersion: "15.0.0",
  appVersion: "1.27",
});

/**
 * Leaves out the name and namespace keys altogether when they are not given, instead of setting
 * them to undefined.
 */
const getResource = (apiVersion: string, kind: string, name?: string, namespace?: string) => ({
  apiVersion,
  kind,
  metadata: { ...(name && { name }), ...(namespace && { namespace }) },
});

/**
 * The two services are apart on purpose, so grouping has to gather them. The secret has no name,
 * and the grouping test expects no group for it.
 */
const details = {
  info: { notes: "Enjoy" },
  resources: [
    getResource("v1", "Service", "web", "apps"),
    getResource("apps/v1", "Deployment", "web", "apps"),
    getResource("v1", "Namespace", "apps"),
    getResource("v1", "Service", "api", "apps"),
    getResource("v1", "Secret"),
  ],
};

/** What the next page finds. */
const createDraft = () => {
  // Held in the closure and not in the model, so it outlives a model that is replaced within a
  // test.
  let kept: ValuesDraft | undefined;

  return {
    read: () => kept,
    keep: (draft: ValuesDraft | undefined) => {
      kept = draft;
    },
  };
};

/**
 * The values tell which view was asked for: "all: 1" for all values and "own: 1" for those the
 * user has supplied.
 */
const createDependencies = () => ({
  name: "web",
  namespace: "apps",
  draft: createDraft(),
  requestDetailedHelmRelease: vi.fn(
    async (): Promise<Result<{ release: typeof release; details: typeof details }>> =>
      result.ok({ release, details }),
  ),
  requestHelmReleaseConfiguration: vi.fn(
    async (_name: string, _namespace: string, all: boolean): Promise<Result<string>> =>
      result.ok(all ? "all: 1" : "own: 1"),
  ),
  updateRelease: vi.fn(async (): Promise<Result<void>> => result.ok()),
  resolveHelmReleaseRepo: vi.fn(async (): Promise<Result<string>> => result.ok("stable")),
  showErrorNotification: vi.fn(),
  showSuccessNotification: vi.fn(),
  showUpgradeChartTab: vi.fn(),
  hideHelmReleaseDetails: vi.fn(),
});

let dependencies: ReturnType<typeof createDependencies>;
let model: ReleaseDetailsModel;
/**
 * Reads the variable at each call, so it also follows a model that a test has put in place of the
 * first.
 */
const getValues = () => model.configuration.nonSavedValue.get();

beforeEach(async () => {
  dependencies = createDependencies();
  model = new ReleaseDetailsModel(dependencies);
  await model.load();
});

it("groups the resources by version and kind", () => {
  // The namespace comes before the deployment although it is listed after it: kinds of the same
  // version, here v1, stand together.
  expect(
    model.groupedResources
      .get()
      .map(({ kind, isNamespaced, resources }) => [
        kind,
        isNamespaced,
        resources.map(({ name }) => name),
      ]),
  ).toEqual([
    ["Service", true, ["web", "api"]],
    ["Namespace", false, ["apps"]],
    ["Deployment", true, ["web"]],
  ]);
});

it("keeps what the user types while others change the release, until he wants other values", async () => {
  // Only the next answer is "all: 2". The load after typing gets the default "all: 1" again, so it
  // would show if an answer replaced the typed text.
  dependencies.requestHelmReleaseConfiguration.mockResolvedValueOnce(result.ok("all: 2"));
  await model.load();
  expect(getValues()).toBe("all: 2");

  model.configuration.onChange("all: mine");
  await model.load();
  expect(getValues()).toBe("all: mine");

  // Switching the view is a wish for other values, so here the typed text does give way.
  await model.onlyUserSuppliedValuesAreShown.toggle();
  expect(getValues()).toBe("own: 1");
});

it("replaces what others have made of the same values only at the second try", async () => {
  let all = "all: 1\nother: 1\n";
  dependencies.requestHelmReleaseConfiguration.mockImplementation(async (_, __, isAll) =>
    result.ok(isAll ? all : ""),
  );
  // Makes the two-line text the base that the user starts from, before he changes its first line.
  await model.loadConfiguration();
  model.configuration.onChange("all: mine # for now\nother: 1\n");
  // The new model knows the edit only from the draft, so the check for changes by others must also
  // work after the page is loaded anew.
  model = new ReleaseDetailsModel(dependencies);
  await model.load();
  // Others change both lines: the one the user has edited as well and the one he has left alone.
  all = "all: theirs\nother: 2\n";

  // The first save sends nothing. It takes over "other: 2", keeps the user's own line with its
  // comment, and offers the text of the others for comparison.
  await model.configuration.save();
  expect(dependencies.updateRelease).not.toHaveBeenCalled();
  expect(dependencies.showErrorNotification).toHaveBeenCalledOnce();
  expect(getValues()).toBe("all: mine # for now\nother: 2\n");
  expect(model.configuration.overtakenBy.get()).toBe(all);

  // The second save counts as consent. Only "all: mine" is sent, because "other: 2" is what the
  // release has already.
  await model.configuration.save();
  expect(dependencies.updateRelease).toHaveBeenCalledWith(
    "web",
    "apps",
    expect.objectContaining({ values: "all: mine\n" }),
  );
});

it("tells of a revision of others that it has replaced", async () => {
  // The release goes from revision 1 to 3 during the update. One of the two steps is the user's
  // own, so revision 2 must be from somebody else.
  dependencies.updateRelease.mockImplementationOnce(async () => {
    const later = toHelmRelease({ ...release, revision: 3 });
    dependencies.requestDetailedHelmRelease.mockResolvedValue(
      result.ok({ release: later, details }),
    );

    return result.ok();
  });

  await model.configuration.save();

  expect(dependencies.showErrorNotification).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining("has replaced theirs, 2"),
  );
});

it("has what the user has typed when the page is loaded anew, until it is saved", async () => {
  const loadPage = async () => {
    model = new ReleaseDetailsModel(dependencies);
    await model.load();
  };

  // An empty text is a draft too and must not be taken for a missing one, which would bring back
  // the values of the release.
  await model.onlyUserSuppliedValuesAreShown.toggle();
  model.configuration.onChange("");
  await loadPage();
  expect([getValues(), model.onlyUserSuppliedValuesAreShown.value.get()]).toEqual(["", true]);

  // Saving drops the draft along with the chosen view, so the next page starts with all values
  // again.
  await model.configuration.save();
  await loadPage();
  expect([getValues(), model.onlyUserSuppliedValuesAreShown.value.get()]).toEqual([
    "all: 1",
    false,
  ]);
});

it("drops answers that come after newer requests", async () => {
  // Holds back the answer to the first toggle until the second, which returns to all values, has
  // been answered. The late "own: 1" must then change nothing.
  const late = Promise.withResolvers<Result<string>>();
  dependencies.requestHelmReleaseConfiguration.mockReturnValueOnce(late.promise);

  const first = model.onlyUserSuppliedValuesAreShown.toggle();
  await model.onlyUserSuppliedValuesAreShown.toggle();
  late.resolve(result.ok("own: 1"));
  await first;

  expect(getValues()).toBe("all: 1");
});

it("shows a release again that could not be loaded for a while", async () => {
  dependencies.requestDetailedHelmRelease.mockResolvedValueOnce(
    result.error(new Error("no cluster")),
  );
  await model.load();
  expect(model.loadingError.get()).toBe("no cluster");

  await model.load();
  expect(model.loadingError.get()).toBeUndefined();
});

it("sends what the user has changed or given before, and leaves the chart its own values", () => {
  // The tag is unchanged and left out, while the policy is sent. The list of ports is sent whole,
  // the removed probe becomes null, and the replicas stay although they equal the chart's, because
  // they were given before.
  const all = "image: { tag: 1, policy: Always }\nreplicas: 3\nports: [80]\nprobe: {}\n";
  const edited = "image: { tag: 1, policy: Never }\nreplicas: 3\nports: [80, 81]\n";

  expect(yaml.parse(toUserSuppliedValues(all, edited, "replicas: 3"))).toEqual(
    result.ok({ image: { policy: "Never" }, ports: [80, 81], probe: null, replicas: 3 }),
  );
  // A comment alone changes no value, so nothing is left to send.
  expect(toUserSuppliedValues(all, `# mine\n${all}`)).toBe("");
});

it("saves exactly what the user sees, to the chart in place", async () => {
  model.configuration.onChange("all: mine");
  // The chart's repository cannot be found on the first try. The save has to stop before the
  // update, with the typed text still there for another one.
  dependencies.resolveHelmReleaseRepo.mockResolvedValueOnce(result.error(new Error("no chart")));
  await model.configuration.save();
  expect(dependencies.showErrorNotification).toHaveBeenCalledExactlyOnceWith("no chart");
  expect(dependencies.updateRelease).not.toHaveBeenCalled();
  expect(getValues()).toBe("all: mine");

  await model.configuration.save();
  // The chart and version are those already installed, so a save does not upgrade. The values join
  // what was supplied before, "own: 1", with the changed "all: mine".
  expect(dependencies.updateRelease).toHaveBeenCalledExactlyOnceWith("web", "apps", {
    chart: "nginx",
    repo: "stable",
    version: "15.0.0",
    values: "own: 1\nall: mine\n",
  });
  expect(model.configuration.isSaving.get()).toBe(false);
});

it("shows what a release has after a save, though its cluster tells of the change at the same time", async () => {
  model.configuration.onChange("all: mine");
  dependencies.updateRelease.mockImplementationOnce(async () => {
    // From here on the cluster gives the values in a form that differs from the typed one, so the
    // test can tell whether they were fetched again.
    dependencies.requestHelmReleaseConfiguration.mockResolvedValue(result.ok("all: sorted"));

    return result.ok();
  });
  // Starts a load in the middle of the save and does not wait for it, as a message from the
  // cluster would.
  dependencies.showSuccessNotification.mockImplementationOnce(() => void model.load());

  await model.configuration.save();

  // Polls because that load may end after the save has.
  await expect.poll(getValues).toBe("all: sorted");
});
