/*
 * Runs the model against a small cluster in memory that serves one object and applies patches to
 * it. `createCluster` holds the object, and `getModel` builds a model with its own tab data on
 * top, so several models can work on one cluster. Tests type through `edit` or `onChange`, play
 * other users by changing `cluster.object` directly, and then look at the object, the text and the
 * notifications. A restart is played by giving the tab data of one model to the next. `load` has
 * to come before typing, since edits start from the shown text.
 */
import { observable, runInAction } from "mobx";
import { describe, expect, it, vi } from "vitest";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { KubeStatus } from "#kube/api/kube-status.ts";
import { applyOperations } from "#test/cluster/stand-in/patches.ts";
import { EditResourceModel, type EditResourceTabData } from "./model.ts";

const selfLink = "/apis/apps/v1/namespaces/shop/deployments/web";

/**
 * Only the fields that the tests touch. `replicas` and `labels` are absent at first, so that tests
 * can have them added by either side.
 */
type Deployment = {
  apiVersion: string;
  kind: string;
  metadata: {
    name: string;
    namespace: string;
    uid: string;
    resourceVersion: string;
    labels?: Record<string, string>;
  };
  spec: {
    replicas?: number;
    containers: { name: string; image: string }[];
  };
};

/** A cluster with one object, which it serves at the given paths. */
const createCluster = (paths: readonly string[] = [selfLink]) => {
  // `patched` lists the paths of all patch requests, refused ones too. `refusal` begins with the
  // words by which the model recognises a patch whose tests failed. A test that sets another text
  // gets a refusal that the model does not try to merge away.
  const cluster = {
    object: {
      apiVersion: "apps/v1",
      kind: "Deployment",
      metadata: {
        name: "web",
        namespace: "shop",
        uid: "first",
        resourceVersion: "1",
        managedFields: [{}],
      },
      spec: { containers: [{ name: "web", image: "web:1" }] },
    } as Deployment,
    patched: [] as string[],
    refusal: "the server rejected our request due to an error in our request",
  };

  // Only `data` outlives a model here, as only the tab data would outlive a restart.
  const getModel = (data: EditResourceTabData = {}) => {
    const tabData = observable.box<EditResourceTabData>(data, { deep: false });
    const notifications: unknown[] = [];
    const notify = (message: unknown) => {
      notifications.push(message);

      return () => {};
    };

    const model = new EditResourceModel({
      dynamicTabData: tabData,
      // A key that is passed as `undefined` overwrites the old value, and one that is left out
      // keeps it. The model clears a draft in the first way and keeps one in the second.
      updateTabData: (changed) => runInAction(() => tabData.set({ ...tabData.get(), ...changed })),
      resourceSelfLink: selfLink,
      // The model gets a copy. Otherwise a test that changes the cluster's object in place would
      // also change what the model has loaded.
      requestKubeResource: async (path) =>
        paths.includes(path)
          ? result.ok(structuredClone(cluster.object))
          : result.error(
              new KubeStatus({ apiVersion: "v1", code: 404, message: "not found" } as never),
            ),
      requestPatchKubeResource: async (path, patch) => {
        // Noted before the patch is tried, so an empty list proves that no request was sent at
        // all.
        cluster.patched.push(path);

        try {
          const changed: Deployment = applyOperations(cluster.object, patch);
          const { resourceVersion } = cluster.object.metadata;
          // The model must leave the resource version to the server, so a patch may not alter it.
          // A mismatch throws inside the `try` and therefore shows up as a refused patch.
          expect(changed.metadata.resourceVersion).toBe(resourceVersion);
          // Appends a digit to the string: "1" becomes "11", then "111". Each saved change thus
          // has a new version.
          changed.metadata.resourceVersion += "1";
          cluster.object = changed;

          return result.ok({ kind: cluster.object.kind, name: cluster.object.metadata.name });
        } catch {
          return result.error(
            new KubeStatus({
              apiVersion: "v1",
              code: 422,
              message: cluster.refusal,
            } as never),
          );
        }
      },
      showErrorNotification: notify,
      showSuccessNotification: vi.fn(),
      logError: vi.fn(),
    });

    // Goes by way of the text, as the user does: parse what is shown, change it, write it back.
    // Comments in the YAML don't survive this, so tests that need one call `onChange` themselves.
    const edit = (change: (deployment: Deployment) => void) => {
      const deployment = unwrapResult(yaml.parse(model.configuration.value.get())) as Deployment;
      change(deployment);
      model.configuration.onChange(unwrapResult(yaml.stringify(deployment)));
    };

    return { model, tabData, notifications, edit };
  };

  return { cluster, getModel };
};

const setImage = ({ spec }: Deployment) => {
  Object.assign(spec.containers[0] as object, { image: "web:2" });
};

describe("an object that is edited", () => {
  it("is saved again and again, and holds no draft after a new start", async () => {
    const { cluster, getModel } = createCluster();
    const { model, tabData, edit } = getModel();
    await model.load();
    // The model leaves these fields out of the text. They are missing on both sides of the
    // comparison, too, so a save does not delete them.
    expect(model.configuration.value.get()).not.toContain("managedFields");

    edit(setImage);
    // An empty list means saved, while null means that nothing was.
    expect(await model.save()).toEqual([]);
    // The second save starts from the object as it was loaded again after the first, with its new
    // resource version and label.
    edit(({ spec }) => spec.containers.push({ name: "log", image: "log:1" }));
    expect(await model.save()).toEqual([]);
    expect(cluster.object.spec.containers).toEqual([
      { name: "web", image: "web:2" },
      { name: "log", image: "log:1" },
    ]);

    const restarted = getModel(tabData.get());
    await restarted.model.load();
    expect(restarted.tabData.get().draft).toBeUndefined();
  });

  it("shows what the cluster has made of it once it is saved, and keeps what others have changed", async () => {
    const { cluster, getModel } = createCluster();
    const { model, edit } = getModel();
    await model.load();
    edit(setImage);
    // Changed behind the model's back. The patch concerns only the image and the label, so its
    // tests still hold, and the load after saving brings the replicas into the text.
    Object.assign(cluster.object.spec, { replicas: 3 });

    await model.save();

    expect(model.configuration.value.get()).toContain("replicas: 3");
    expect(model.configuration.value.get()).toContain("web:2");
    expect(model.unsavedText.get()).toBeUndefined();
  });

  it("keeps what was typed until it is saved, or given up", async () => {
    const { getModel } = createCluster();
    const { model, tabData, edit } = getModel();
    await model.load();
    edit(setImage);

    // The draft comes from the tab data, while the cluster still has "web:1". Loading must not
    // replace the one by the other; `reload` does so on purpose.
    const restarted = getModel(tabData.get()).model;
    await restarted.load();
    expect(restarted.configuration.value.get()).toContain("web:2");
    await restarted.reload();
    expect(restarted.configuration.value.get()).toContain("web:1");
  });

  it("is left alone when others have moved what the user changes", async () => {
    const { cluster, getModel } = createCluster();
    const { model, edit, notifications } = getModel();
    await model.load();
    edit(setImage);
    // "web" moves from index 0 to 1. The patch expects that name at index 0, so it is refused
    // rather than changing the proxy's image.
    cluster.object.spec.containers.unshift({ name: "proxy", image: "proxy:1" });

    expect(await model.save()).toBeNull();
    expect(notifications).toEqual([expect.stringContaining("Others have changed the same values")]);
    expect(cluster.object.spec.containers.map(({ image }) => image)).toEqual(["proxy:1", "web:1"]);
    // After the refusal the saved text is the new object, so that the user can compare his own
    // with it before he tries again.
    expect(model.savedText.get()).toContain("proxy:1");

    // The second save takes the new object as its starting point. Lists are merged as a whole, so
    // the user's list replaces the other, and the proxy goes.
    expect(await model.save()).toEqual([]);
    expect(cluster.object.spec.containers.map(({ image }) => image)).toEqual(["web:2"]);
  });

  it("is saved without a question where others have changed something else", async () => {
    const { cluster, getModel } = createCluster();
    const { model, edit, notifications } = getModel();
    await model.load();
    edit(setImage);
    edit(({ metadata }) => Object.assign(metadata, { labels: { tier: "web" } }));
    // Both sides add labels where there were none. The first patch expects no labels and is
    // refused; the model then reads the object, merges both sets without a clash, and patches
    // again by itself.
    Object.assign(cluster.object.metadata, { labels: { team: "shop" }, resourceVersion: "2" });

    expect(await model.save()).toEqual([]);
    expect(notifications).toEqual([]);
    // Matched loosely, because saving also adds the label with the API version.
    expect(cluster.object.metadata.labels).toMatchObject({ team: "shop", tier: "web" });
    expect(cluster.object.spec.containers).toEqual([{ name: "web", image: "web:2" }]);
  });

  it.each([
    [
      "have changed the same",
      (object: Deployment) => Object.assign(object.spec, { replicas: 5 }),
      "Others have changed the same values",
    ],
    [
      "have put another in its place",
      (object: Deployment) => Object.assign(object.metadata, { uid: "second" }),
      "created anew",
    ],
  ])("is saved only at the second try when others %s", async (_, change, reason) => {
    const { cluster, getModel } = createCluster();
    const { model, notifications } = getModel();
    // Set before loading, so that the text has a "replicas: 1" that can be replaced.
    cluster.object.spec.replicas = 1;
    await model.load();
    const text = model.configuration.value.get();
    // The text is changed directly to get a comment into it, which has to be there still after the
    // merge.
    model.configuration.onChange(text.replace("replicas: 1", "replicas: 3 # enough"));
    change(cluster.object);
    // Read after the others' change: 5 in the first case, and still 1 in the second, where only
    // the uid differs.
    const { replicas } = cluster.object.spec;
    Object.assign(cluster.object.metadata, { labels: { team: "shop" }, resourceVersion: "2" });

    expect(await model.save()).toBeNull();
    expect(notifications).toEqual([expect.stringContaining(reason)]);
    expect(cluster.object.spec.replicas).toBe(replicas);
    expect(model.configuration.value.get()).toContain("replicas: 3 # enough");
    // The saved side shows the others' value while the draft keeps 3, and the second save then
    // goes from the one to the other.
    expect(model.savedText.get()).toContain(`replicas: ${replicas}`);

    expect(await model.save()).toEqual([]);
    expect(cluster.object.spec.replicas).toBe(3);
    expect(cluster.object.metadata.labels).toMatchObject({ team: "shop" });
  });

  it("takes what was typed before a restart, or while it is saved", async () => {
    const { cluster, getModel } = createCluster();
    const first = getModel();
    await first.model.load();
    first.edit(setImage);
    Object.assign(cluster.object.metadata, { resourceVersion: "2" });
    Object.assign(cluster.object.spec, { replicas: 5 });

    // The draft was typed over version 1, and loading now gives version 2. The model remembers the
    // older text as `typedOver`, so the five replicas are not taken for something that the user
    // has removed.
    const { model, edit } = getModel(first.tabData.get());
    await model.load();
    // Not awaited yet: `save` has already read the text when the next line types on. So the first
    // save must contain only the image, and the added container has to stay as a draft.
    const saving = model.save();
    edit(({ spec }) => spec.containers.push({ name: "log", image: "log:1" }));
    expect(await saving).toEqual([]);
    expect(cluster.object.spec.containers).toEqual([{ name: "web", image: "web:2" }]);
    expect(model.unsavedText.get()).toContain("log:1");

    expect(await model.save()).toEqual([]);
    expect(cluster.object.spec).toEqual({
      replicas: 5,
      containers: [
        { name: "web", image: "web:2" },
        { name: "log", image: "log:1" },
      ],
    });
    expect(model.unsavedText.get()).toBeUndefined();
  });

  it("has a comment again after a restart, until it is saved", async () => {
    const { getModel } = createCluster();
    const first = getModel();
    await first.model.load();
    // The object's values are the same with the comment, so this shows that unsaved changes are
    // found by comparing texts and not objects.
    first.model.configuration.onChange(`# later\n${first.model.configuration.value.get()}`);

    const { model } = getModel(first.tabData.get());
    await model.load();
    expect(model.unsavedText.get()).toContain("# later");
    await model.save();
    expect(model.unsavedText.get()).toBeUndefined();
  });

  it("keeps whole numbers exact that JavaScript rounds", async () => {
    const { cluster, getModel } = createCluster();
    const { model, edit } = getModel();
    // This is 2^53 + 1, which an ordinary number would round to 9007199254740992.
    Object.assign(cluster.object.spec, { id: 9007199254740993n });
    await model.load();
    // The new id would round to 9007199254740996. The other is the lowest signed integer of 64
    // bits, inside a list that is added as a whole, so nested values have to stay exact as well.
    edit(({ spec }) =>
      Object.assign(spec, { id: 9007199254740995n, others: [{ id: -(2n ** 63n) }] }),
    );

    await model.save();
    expect(cluster.object.spec).toMatchObject({
      id: 9007199254740995n,
      others: [{ id: -(2n ** 63n) }],
    });
  });

  it("is refused for a reason that can be read", async () => {
    const { cluster, getModel } = createCluster();
    const { model, edit, notifications } = getModel();
    await model.load();
    edit(setImage);
    // Without its container the object can't take the patch for the image, so the cluster answers
    // with the text below.
    cluster.object.spec.containers = [];
    // The quoted value contains escaped quotes and a colon followed by a space, so the reason at
    // the end can't be found by cutting at the first colon.
    cluster.refusal = ` "" is invalid: patch: Invalid value: ${JSON.stringify('{"a":"\\"b\\": "}')}: unknown field "spec.imags"`;

    await model.save();
    expect(notifications).toEqual(['Failed to save resource: unknown field "spec.imags"']);
  });

  it.each([
    ["of another name", (its: Deployment) => Object.assign(its.metadata, { name: "other" })],
    ["in another namespace", (its: Deployment) => Object.assign(its.metadata, { namespace: "x" })],
    ["of another kind", (its: Deployment) => Object.assign(its, { kind: "StatefulSet" })],
  ])("is not saved into one %s", async (_, change) => {
    const { cluster, getModel } = createCluster();
    const { model, edit, notifications } = getModel();
    await model.load();
    edit(change);

    expect(await model.save()).toBeNull();
    expect(notifications).toEqual([expect.stringMatching(/^Failed to save resource: /)]);
    // Kind, name and namespace are compared with the loaded object before any request is made.
    expect(cluster.patched).toEqual([]);
  });

  // The first two texts fail in parsing. The others must fail, too, since they hold no object with
  // metadata. An empty text counts as a draft and does not fall back to the saved one.
  it.each(["a: [", "a: 1\n---\nb: 2", "", "- a"])("is not replaced by %j", async (text) => {
    const { cluster, getModel } = createCluster();
    const { model, notifications } = getModel();
    await model.load();
    model.configuration.onChange(text);

    expect(await model.save()).toBeNull();
    expect(notifications).toHaveLength(1);
    expect(cluster.patched).toEqual([]);
  });

  it("is edited in the version that it was saved in, while the cluster serves that", async () => {
    const beta = selfLink.replace("v1", "v1beta1");
    const { cluster, getModel } = createCluster([selfLink, beta]);
    const { model, edit } = getModel();
    await model.load();
    // The version in the text decides the path of the patch, so the request goes to the beta path
    // although the tab was opened with the other.
    edit((deployment) => Object.assign(deployment, { apiVersion: "apps/v1beta1" }));
    await model.save();
    expect(cluster.patched).toEqual([beta]);

    // The saved object now carries a label that asks for v1beta1, which this cluster answers with
    // 404. The model then has to use what it read first and must not report the object as gone.
    const withoutBeta = createCluster();
    withoutBeta.cluster.object = cluster.object;
    const later = withoutBeta.getModel().model;
    await later.load();
    expect(later.gone.get()).toBe(false);
    expect(later.resource.get()).toBeDefined();
  });

  it("can be gone", async () => {
    // With no paths served, the first read already gives 404, which sets `gone` instead of showing
    // a failure.
    const { model } = createCluster([]).getModel();
    await model.load();

    expect(model.gone.get()).toBe(true);
  });
});
