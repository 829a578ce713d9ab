/*
 * Exercises the navigator tree in a browser, with an application stub that has a main and a
 * renderer container. Two entity sources supply a small catalog of folders and clusters, and
 * connecting to a cluster is replaced by setting its state directly. Each test begins with setUp,
 * which registers its extras, starts the application and gives helpers that read the drawn rows as
 * indented text. The tests then act through injected functions, keys and clicks, and compare the
 * rows. The list of folders and the record of connections are shared by the whole module, so they
 * are restored or reset between tests.
 */
import { computed, observable, runInAction } from "mobx";
import { beforeAll, expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { clusterNavigatorNodeFeature } from "#catalog/cluster-nodes/page/feature.ts";
import { kubernetesResourceRendererFeature } from "#catalog/cluster-pages/page/feature.ts";
import {
  clusterNavigatorItemKind,
  clusterPageNavigatorItemKind,
} from "#catalog/clusters/contracts.ts";
import {
  onEntityClickRegistrationInjectionToken,
  onEntityCreateRegistrationInjectionToken,
} from "#catalog/entities/contracts.ts";
import {
  getNavigatorItemKind,
  type NavigatorItem,
  navigateToNavigatorPlaceInjectionToken,
  revealNavigatorPlaceInjectionToken,
} from "#catalog/navigator-items/contracts.ts";
import {
  getNavigatorItemKindInjectableBunch2,
  noNavigatorItemActivation,
} from "#catalog/navigator-items/declaring/contracts.ts";
import type { Registrable } from "#core/container/bunch.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { contributionFailedInjectionToken } from "#core/failures/contracts.ts";
import { stylesheetInjectionToken } from "#core/stylesheets/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  autoDiscoveredEntityKind,
  createKubernetesClusterContext,
  kubernetesResourceDescriptorKind,
} from "#kube/clusters/entities/contracts.ts";
import {
  entitySourceAutoDiscoveredFeature,
  entitySourceKubernetesResourceFeature,
} from "#kube/clusters/entities/main/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import {
  type ContributedEntity,
  entityApiVersion,
  entityDeclarationInjectionToken,
  entitySourceInjectionToken,
} from "#kube/entities/contracts.ts";
import { entityAggregatorFeature } from "#kube/entities/feature.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { substitute } from "#testing/overrides.ts";
import { act } from "#testing/page/act.ts";
import { NavigatorItemLabel } from "#ui/components/navigator-items/navigator-items.tsx";
import { drillDownInNavigatorInjectionToken } from "./contracts.ts";
import { findNavigatorBranchInjectable } from "./page/tree.ts";

/**
 * Used by the declaration, the cluster source, the entities and the registration for creating,
 * which have to agree on both fields.
 */
const folderKind = { apiVersion: entityApiVersion, kind: "Folder" };

/**
 * The id equals the name, which lets the cluster source recognise "mine" by its id.
 */
const createFolder = (name: string): ContributedEntity => ({
  ...folderKind,
  metadata: { id: name, name },
});

/**
 * The id is also what places use: "prod" here is the first of the ids in podsOfProd.
 */
const createCluster = (id: string) =>
  createKubernetesClusterContext({
    metadata: { id, name: id },
    spec: { contextName: id, filePath: "/config" },
  });

const folderFeature = getFeature({
  id: "folders",
  // Reaches the main side as a dependency of clustersFeature and is listed separately for the
  // renderer, so both containers get the declaration.
  register: (di) =>
    di.register(
      getInjectable({
        id: "folder-declaration",
        injectionToken: entityDeclarationInjectionToken,
        instantiate: () => ({
          ...folderKind,
          subKind: "folder" as const,
          // Accepts every folder, as createFolder gives them no spec to check.
          transformAndValidateSpec: () => result.ok(),
        }),
      }),
    ),
  dependencies: [entityAggregatorFeature],
});

/**
 * With deep off, MobX tracks the reference to the array and leaves the entities plain. A change
 * therefore needs a new array through set; pushing into the present one would go unnoticed.
 */
const folders = observable.box(["empty", "mine"].map(createFolder), { deep: false });

/** "Kubernetes Clusters" holds the folders "empty", and "mine" with the clusters "prod" and "staging". */
const clustersFeature = getFeature({
  id: "clusters",
  register: (di) =>
    di.register(
      getInjectable({
        id: "folder-source",
        injectionToken: entitySourceInjectionToken,
        instantiate: () => ({
          forParentEntityKind: { apiVersion: entityApiVersion, kind: autoDiscoveredEntityKind },
          // Hands out the box itself, so a later folders.set reaches the tree without a new watch.
          watchChildrenFor: () => folders,
        }),
      }),
      getInjectable({
        id: "cluster-source",
        injectionToken: entitySourceInjectionToken,
        instantiate: () => ({
          forParentEntityKind: folderKind,
          // Reads the entity inside the computed, so the children follow it if it changes. "mine"
          // gets two clusters and any other folder none.
          watchChildrenFor: ({ entity }) =>
            computed(() =>
              entity.get().metadata.id === "mine"
                ? [createCluster("prod"), createCluster("staging")]
                : [],
            ),
        }),
      }),
    ),
  dependencies: [
    clusterCommonFeature,
    entitySourceAutoDiscoveredFeature,
    entitySourceKubernetesResourceFeature,
    folderFeature,
  ],
});

const connected = vi.fn();

// Only rows that have room are drawn.
beforeAll(() => {
  const style = document.createElement("style");
  style.textContent = ".NavigatorTree { min-height: 900px !important }";
  document.head.append(style);
});

const setUp = async (...registrables: readonly Registrable[]) => {
  // The mock outlives a test, and calls left from an earlier one would break the check for exactly
  // one connection.
  connected.mockReset();
  const application = getApplicationStubForTesting({
    mainFeatures: [clustersFeature],
    rendererFeatures: [
      folderFeature,
      clusterNavigatorNodeFeature,
      kubernetesResourceRendererFeature,
    ],
  });
  const { mainDi, rendererDi } = application;

  // Takes the place of real connecting: it records the id, then sets up a cluster in which pods
  // are the one resource known and shown.
  rendererDi.override2(connectClusterInjectionToken, () => async (clusterId: string) => {
    connected(clusterId);

    for (const di of [mainDi, rendererDi]) {
      // One action per container, so reactions there see the resources and the granted access
      // together and not a half-connected cluster.
      runInAction(() => {
        di.inject(clusterKnownResourcesInjectionToken, clusterId).add("/api/pods");
        di.inject(clusterResourcesToShowInjectionToken, clusterId).add("/api/pods");
        di.inject(clusterConnectionStatusInjectionToken, clusterId).set("access-granted");
      });
    }
  });
  // Nobody waits for long here.
  substitute(rendererDi, setControlledTimeoutInjectionToken, (run) => {
    // Ignores the delay that was asked for and runs after 100 ms. Like the original function, it
    // gives back a way to cancel.
    const timer = setTimeout(run, 100);

    return () => clearTimeout(timer);
  });
  // Comes before the start, so that the contributions are there when the application first draws.
  // They go to the renderer alone.
  rendererDi.register(...registrables);
  await application.startApplication();

  // Reads the document at the time of the call, so it has to be called again after each step.
  // Levels count from 1: "prod" at level 3 is indented by two pairs of spaces.
  const getRows = () =>
    [...document.querySelectorAll<HTMLElement>(".NavigatorRow")].map(
      (row) => `${"  ".repeat(Number(row.ariaLevel) - 1)}${row.textContent}`,
    );

  return {
    ...application,
    getRows,
    // Keys go to whatever has the focus, which is why tests focus the tree first.
    press: (keys: string) => act(() => userEvent.keyboard(keys)),
    getSelectedRow: () =>
      document.querySelector('.NavigatorRow[aria-selected="true"]')?.textContent,
  };
};

/**
 * The cluster id comes first, then the id of the page, which is the path of the resource that
 * connecting makes known.
 */
const podsOfProd = { kind: clusterPageNavigatorItemKind as string, ids: ["prod", "/api/pods"] };

it("takes the user to a page of a cluster that is closed, and opens it", async () => {
  const opened = vi.fn();
  const { rendererDi, getRows, getSelectedRow, restartApplication } = await setUp(
    getInjectable({
      id: "open-page",
      injectionToken: onEntityClickRegistrationInjectionToken,
      instantiate: () => ({
        apiVersion: entityApiVersion,
        kind: kubernetesResourceDescriptorKind,
        // Records the name of the entity, so the test can tell that the page was activated and not
        // just selected.
        onClick: ({ target }) => opened(target.metadata.name),
      }),
    }),
  );
  // Nothing is open at first, so the way to the page has to be opened folder by folder, and the
  // cluster connected.
  expect(getRows()).toEqual(["Kubernetes Clusters"]);

  await act(() =>
    rendererDi.inject(navigateToNavigatorPlaceInjectionToken)({ ...podsOfProd, activate: true }),
  );

  expect(connected).toHaveBeenCalledExactlyOnceWith("prod");
  expect(opened).toHaveBeenCalledExactlyOnceWith("Pods");
  expect(getSelectedRow()).toBe("Pods");
  // Who may see pods alone has no groups without them, but for those with pages that are no lists.
  expect(getRows()).toEqual([
    "Kubernetes Clusters",
    "  empty",
    "  mine",
    "    prod",
    "      Overview",
    "      Applications",
    "      Workloads",
    "        Pods",
    "      Network",
    "      Helm",
    "      Security Center",
    "    staging",
  ]);

  // What was open must survive a restart. The comparison stops at "prod", the fourth row, and
  // leaves the pages below it out.
  await restartApplication();
  expect(getRows().slice(0, 4)).toEqual(["Kubernetes Clusters", "  empty", "  mine", "    prod"]);
});

it("refuses to go where nothing is, and leaves the tree as it was", async () => {
  const { rendererDi, getRows } = await setUp();
  const reveal = rendererDi.inject(revealNavigatorPlaceInjectionToken);

  // The cluster exists but the page does not, so the search fails at the last step. The
  // expectation is awaited inside act, which lets the page settle before the rows are read.
  await act(() =>
    expect(reveal({ ...podsOfProd, ids: ["prod", "/none"] })).rejects.toThrow(
      'There is no navigator item of kind "cluster-page" at ["prod","/none"].',
    ),
  );

  // The folders on the way to "prod" must not be left open by the failed attempt.
  expect(getRows()).toEqual(["Kubernetes Clusters"]);
});

it("lets users go through the tree by keys, and find rows by typing", async () => {
  const { getRows, getSelectedRow, press } = await setUp();
  await act(() => document.querySelector<HTMLElement>(".Tree")?.focus());

  // From the top row, right opens it and right again goes to "empty"; down leads to "mine", and
  // Enter selects and opens that. Three rows and its two clusters make five.
  await press("{ArrowDown}{ArrowRight}{ArrowRight}{ArrowDown}{Enter}");
  expect(getSelectedRow()).toBe("mine");
  expect(getRows()).toHaveLength(5);

  // Typing moves the focus and needs no more than the start of a name.
  await press("stag");
  expect(document.activeElement?.textContent).toBe("staging");

  // From "staging" the first left goes up to "mine" and the second closes it, which takes both
  // clusters away.
  await press("{Escape}{ArrowLeft}{ArrowLeft}");
  expect(getRows()).toEqual(["Kubernetes Clusters", "  empty", "  mine"]);
});

it("takes the keyboard in the tree along to a row that is shown, and leaves it elsewhere", async () => {
  const { rendererDi } = await setUp();
  const reveal = rendererDi.inject(revealNavigatorPlaceInjectionToken);
  const show = (cluster: string) =>
    act(() => reveal({ kind: clusterNavigatorItemKind as string, ids: [cluster] }));
  await show("prod");
  expect(document.activeElement?.textContent).toBe("prod");

  await show("staging");
  expect(document.activeElement?.textContent).toBe("staging");

  // A field outside the tree holds the focus, and revealing a row must not take it away from
  // someone who is typing.
  const field = document.createElement("input");
  document.body.append(field);
  onTestFinished(() => field.remove());
  field.focus();
  await show("prod");
  expect(document.activeElement).toBe(field);
});

it("opens what the user clicks in the indent of its row", async () => {
  const { rendererDi, getRows, getSelectedRow, press } = await setUp();
  const style = document.createElement("style");
  // The clicks below aim at pixels within the row, so the application's own styles are needed for
  // the indent to have its real width.
  style.textContent = rendererDi
    .injectMany(stylesheetInjectionToken)
    .map(({ css }) => css)
    .join("\n");
  document.head.append(style);
  onTestFinished(() => style.remove());
  await act(() => document.querySelector<HTMLElement>(".Tree")?.focus());
  await press("{ArrowDown}{ArrowRight}");
  const row = document.querySelector('.NavigatorRow[aria-label="mine"]');

  // On the line that leads to it, and beside that.
  await act(() => userEvent.click(row as Element, { position: { x: 14, y: 12 } }));
  // The first click, at x 14, lands on the line in the indent and still counts for the row: it
  // selects and opens "mine". The next, at x 3, closes it again.
  expect(getSelectedRow()).toBe("mine");
  expect(getRows()).toContain("    prod");

  await act(() => userEvent.click(row as Element, { position: { x: 3, y: 12 } }));
  expect(getRows()).not.toContain("    prod");

  // The folder is closed at this point. If both clicks of a double click toggled it, it would end
  // up closed; it has to stay open.
  await act(() => userEvent.dblClick(row as Element));
  expect(getRows()).toContain("    prod");
});

/**
 * The types are given in the first call and the name in the second. The id of the cluster precedes
 * that of the note, as the parent's ids lead to the item.
 */
const noteKind = getNavigatorItemKind<NavigatorItem, [clusterId: string, noteId: string]>()("note");
const brokenKind = getNavigatorItemKind<NavigatorItem, [clusterId: string, id: string]>()("broken");

it("shows the items that others hang below clusters, whatever happens to some of them", async () => {
  const declare = (
    kind: typeof noteKind,
    getItems: () => readonly { id: string; name: string }[],
  ) =>
    getNavigatorItemKindInjectableBunch2({
      kind,
      parentKind: clusterNavigatorItemKind,
      description: "",
      items: { instantiate: () => async (_clusterId: string) => computed(getItems) },
      activate: noNavigatorItemActivation,
      // Throws while drawing, for one item alone, so that the other note shows whether a failure
      // stays within its row. The parent's name in the label proves that the row gets the cluster.
      Component: ({ item, parentItem }) => {
        if (item.id === "torn") {
          throw new Error("Torn");
        }

        return <NavigatorItemLabel>{`${item.name} of ${parentItem.name}`}</NavigatorItemLabel>;
      },
    });
  const failed = vi.fn();
  const { rendererDi, getRows } = await setUp(
    provide(contributionFailedInjectionToken, () => failed),
    declare(noteKind, () => [
      { id: "torn", name: "Torn note" },
      { id: "note", name: "Note" },
    ]),
    getNavigatorItemKindInjectableBunch2({
      kind: brokenKind,
      parentKind: clusterNavigatorItemKind,
      description: "",
      items: {
        // Here the whole source fails, before any item exists, as opposed to a single row that
        // cannot be drawn.
        instantiate: () => async (_clusterId: string) => {
          throw new Error("Out of order");
        },
      },
      activate: noNavigatorItemActivation,
      Component: () => null,
    }),
  );

  await act(() => rendererDi.inject(revealNavigatorPlaceInjectionToken)(podsOfProd));

  // Checks that these rows are present, without regard to their order or to the other rows of the
  // cluster. "Pods" shows that the built-in pages survive the failures, too.
  expect(getRows()).toEqual(
    expect.arrayContaining([
      "      Note of prod",
      "      Torn note could not be shown",
      "        Pods",
    ]),
  );
  // A source that rejects must not leave its kind waiting for ever.
  expect(getRows()).not.toContain("      Loading...");
  expect(failed).toHaveBeenCalledWith(new Error("Torn"), expect.anything());
});

it("shows a folder alone, and the field for a new name in it", async () => {
  const created = vi.fn();
  const { getRows, press, discover } = await setUp(
    getInjectable({
      id: "create-cluster",
      injectionToken: onEntityCreateRegistrationInjectionToken,
      instantiate: () => ({
        ...folderKind,
        // Keeps just the two names, so the check below can compare plain strings.
        onCreate: async (parent, name) => created(parent.metadata.name, name),
      }),
    }),
  );
  await act(() => document.querySelector<HTMLElement>(".Tree")?.focus());
  // Opens the top and goes to the last row, "mine", which must have the focus for the selector
  // below to find its icon.
  await press("{ArrowDown}{ArrowRight}{End}");

  await act(() =>
    document
      .querySelector<HTMLElement>(".NavigatorRow:focus .Icon[data-material=chevron_right]")
      ?.click(),
  );
  // The folder has become the root: it moves from level 2 to level 1, and its clusters show
  // without having been opened by hand.
  expect(getRows()).toEqual(["mine", "  prod", "  staging"]);

  await act(() => discover.getSingleElement("create-entity").discovered.click());
  // No click into the field comes before this, so the field must take the focus by itself when it
  // appears.
  await press("dev{Enter}");
  expect(created).toHaveBeenCalledExactlyOnceWith("mine", "dev");
  expect(document.querySelector("input.NavigatorNameInput")).toBeNull();
});

it("shows the whole tree again once a folder has gone that the user has drilled into", async () => {
  const { rendererDi, getRows, press } = await setUp();
  await act(() => document.querySelector<HTMLElement>(".Tree")?.focus());
  // Opens the top so that "mine" is in the tree, where the lookup of its branch can find it.
  await press("{ArrowDown}{ArrowRight}{ArrowRight}{ArrowDown}");
  // The id of a node is the uid of its entity, which is what drilling down expects.
  const uid = rendererDi.inject(findNavigatorBranchInjectable)(
    ({ metadata }) => metadata.name === "mine",
  )?.id;
  // The token gives a promise of the function, so it is awaited before the call, and the drilling
  // itself is awaited after.
  await act(async () =>
    (await rendererDi.inject(drillDownInNavigatorInjectionToken))(uid as string),
  );
  expect(getRows()[0]).toBe("mine");
  // Registered before the folder is removed, so the shared list is restored even if a check below
  // fails.
  onTestFinished(() => runInAction(() => folders.set(["empty", "mine"].map(createFolder))));

  // Removes the very folder that is now the root of what shows.
  await act(() => runInAction(() => folders.set([createFolder("empty")])));

  // Polls because the return to the whole tree may come some time after the change. The top is
  // still open from before, hence the row of "empty".
  await expect.poll(getRows).toEqual(["Kubernetes Clusters", "  empty"]);
});
