/*
 * Runs the listing of releases against a real cluster, with secrets packed as helm packs them. The
 * first test wires the page's injectables to the main side without a channel in between, fetches
 * as a user with limited rights, and follows the list from the first answer through a new release.
 * The second calls the listing directly with contents that are misleading, huge or broken. Both
 * create their secrets first, since they check what the first listing finds.
 */
import { gzipSync } from "node:zlib";
import { computed, observable, runInAction } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  areAllNamespacesToFetchInjectionToken,
  selectedNamespacesForFilteringInjectionToken,
} from "#kube/namespaces/contracts.ts";
import { kubeClusterResourcesFeature } from "#kube/resource-sources/feature.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { followComputed } from "#testing/computed.ts";
import { createWindowOnCluster } from "#testing/main/window-on-cluster.ts";
import { substitute } from "#testing/overrides.ts";
import { releasesInjectionToken, requestListHelmReleasesInjectionToken } from "./contracts.ts";
import { listReleasesInjectable } from "./main/list-releases.ts";
import {
  findLatestRevisionsInjectable,
  readStoredReleaseInjectable,
} from "./main/stored-releases.ts";
import * as releaseSecrets from "./page/release-secrets.ts";
import * as releases from "./page/releases.ts";

const clusterId = "some-cluster";

/** As helm writes it, unless it says something else inside. */
const getSecret = (namespace: string, name: string, version: number, forged: object = {}) => {
  // The forged fields are spread last and win over the ones above. The name and labels of the
  // secret are built from the arguments alone, so contents and metadata can be made to disagree.
  const release = {
    name,
    namespace,
    version,
    info: { status: "deployed", last_deployed: "2027-01-31T12:00:00Z" },
    chart: { metadata: { name: "some-2-chart", version: "1.0.0" } },
    ...forged,
  };
  // Helm encodes the zipped release in base64 itself, and Kubernetes wants secret data in base64
  // once more, hence the second encoding below.
  const packed = gzipSync(JSON.stringify(release)).toString("base64");

  return {
    apiVersion: "v1",
    kind: "Secret",
    type: "helm.sh/release.v1",
    metadata: {
      name: `sh.helm.release.v1.${name}.v${version}`,
      namespace,
      labels: { owner: "helm", name, version: String(version), status: "deployed" },
    },
    data: { release: Buffer.from(packed).toString("base64") },
  };
};

it("lists what a user may see of releases, and what becomes of them", async () => {
  const cluster = await startCluster();
  // Registered right after the start, so the cluster is stopped even when a later expectation
  // fails.
  onTestFinished(cluster.stop);
  // The names end in the cluster's test namespace to keep them apart from those of other tests.
  // The empty defaults are there for the types, as the array has three entries.
  const [shop = "", bank = "", vault = ""] = ["shop", "bank", "vault"].map(
    (name) => `${name}-${cluster.namespace}`,
  );

  for (const name of [shop, bank, vault]) {
    await cluster.create({ apiVersion: "v1", kind: "Namespace", metadata: { name } });
  }

  // Revisions 9 and 10 show that they are compared as numbers: as texts, "9" would come after "10"
  // and win.
  await cluster.create(getSecret(shop, "web", 9));
  await cluster.create(getSecret(shop, "web", 10));

  const rules = [{ verbs: ["get", "list", "watch"], apiGroups: [""], resources: ["secrets"] }];
  // The rights cover two of the three namespaces, so the vault is certain to be refused while the
  // others answer.
  const { token } = await cluster.createUser({ within: { [shop]: rules, [bank]: rules } });
  const { di, namespaces } = createWindowOnCluster(cluster.address);
  const fetched = vi.fn();
  // Notes each path for the count at the end and adds the user's token, while the remaining
  // options of the request are passed on unchanged.
  substitute(di, fetchFromClusterInjectionToken, async (path, init = {}) => {
    fetched(path);
    const headers = new Headers(init.headers);
    headers.set("authorization", `Bearer ${token}`);
    const response = await fetch(cluster.address + path, { ...init, headers });

    // Only lists of bare metadata are rewritten. Other answers, such as a single secret, pass
    // through untouched.
    if (!headers.get("accept")?.includes("as=PartialObjectMetadataList")) {
      return response;
    }

    // Kubernetes writes such a list so when it is empty.
    const { items, ...list } = await response.json();

    // Passing the response as the options keeps its status and headers. An empty or absent list
    // becomes null, which the code under test has to bear.
    return Response.json({ ...list, items: items?.length ? items : null }, response);
  });
  // Makes the listing go namespace by namespace, without a try for the whole cluster.
  substitute(di, areAllNamespacesToFetchInjectionToken, Promise.resolve(computed(() => false)));
  // Only the name is needed for the error text, so the cast stands in for the other fields.
  substitute(di, shownClusterInjectionToken, { name: computed(() => "docks") } as never);
  const showError = vi.fn();
  substitute(di, showErrorNotificationInjectionToken, showError);
  const selected = observable.box<readonly string[]>([shop], { deep: false });
  substitute(
    di,
    selectedNamespacesForFilteringInjectionToken,
    Promise.resolve(computed(() => selected.get())),
  );
  registerFeature(di, kubeClusterResourcesFeature);
  di.register(listReleasesInjectable, findLatestRevisionsInjectable, readStoredReleaseInjectable);
  // Takes the place of the channel between page and main process by calling the listing directly.
  substitute(di, requestListHelmReleasesInjectionToken, (id, namespace) =>
    di.inject(listReleasesInjectable, id)(namespace),
  );
  registerInjectablesFromModules(di, [releaseSecrets, releases]);
  runInAction(() => namespaces.set([shop, bank, vault]));

  const { value } = await di.inject(releasesInjectionToken, { clusterId });
  const seen = followComputed(
    computed(() => value.get().map((release) => `${release.getNs()} ${release.getRevision()}`)),
  );
  // Two stored revisions give one row, the latest. The refused vault does not keep the shop's
  // release from being shown.
  await expect.poll(() => seen.at(-1)).toEqual([`${shop} 10`]);
  // A name with a dash and a digit shows that the chart's name is not cut off at "-2".
  expect(value.get()[0]?.getChart()).toBe("some-2-chart");
  expect(showError).toHaveBeenCalledWith(expect.stringContaining(vault), expect.anything());
  expect(di.inject(releases.failuresOfReleasesInjectable, clusterId).get()).toEqual([
    expect.stringMatching(`^The Helm releases of docks could not be listed.*"${vault}"`),
  ]);

  const areListed = await di.inject(releases.areReleasesOfTabListedInjectable, {
    clusterId,
    tabId: "one",
  });
  expect(areListed.get()).toBe(true);
  // The late namespace was not among those asked for, so the tab is not complete until it is
  // deselected again.
  runInAction(() => selected.set([shop, "late"]));
  expect(areListed.get()).toBe(false);
  runInAction(() => selected.set([shop]));
  expect(areListed.get()).toBe(true);

  // Forgets the requests of the first listing, so that only those caused by the new secret are
  // counted.
  fetched.mockClear();
  await cluster.create(getSecret(bank, "web", 1));
  await expect.poll(() => seen.at(-1)).toEqual([`${shop} 10`, `${bank} 1`]);
  // Paths with a slash after "secrets" read a single one. Just the new release may be read, which
  // shows that the known one is not fetched and unpacked again.
  const read = fetched.mock.calls.filter(([path]) => path.includes("/secrets/"));
  expect(read).toEqual([[expect.stringContaining("web.v1")]]);
});

it("tells releases by where they are kept, whatever is written in them, and unpacks none without end", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const { namespace } = cluster;
  // The contents claim to be revision 3 of another release. The expectation below shows that name,
  // namespace and revision are taken from the secret's metadata instead.
  const real = { name: "vault", namespace: "bank", version: 3 };
  // The other cases are contents that unpack to 300 million characters, a chart that is null, a
  // secret without data, and one whose labels give neither name nor version.
  const secrets = [
    getSecret(namespace, "forged", 1, real),
    getSecret(namespace, "huge", 1, { notes: " ".repeat(300_000_000) }),
    getSecret(namespace, "odd", 1, { chart: null }),
    { ...getSecret(namespace, "empty", 1), data: {} },
    {
      ...getSecret(namespace, "nobody", 1),
      metadata: { name: "nobody", labels: { owner: "helm" } },
    },
  ];

  // Packing takes so long that the cluster would end a connection meanwhile.
  for (const secret of secrets) {
    await cluster.create(secret);
  }

  const { di } = createWindowOnCluster(cluster.address);
  di.register(listReleasesInjectable, findLatestRevisionsInjectable, readStoredReleaseInjectable);
  const releases = await di.inject(listReleasesInjectable, clusterId)(namespace);

  // Broken contents still give a row, marked unreadable, so one bad secret does not spoil the
  // listing. The secret named "nobody" is missing, as its labels do not tell which release it
  // holds.
  expect(releases.map((one) => [one.namespace, one.name, one.revision, one.status])).toEqual([
    [namespace, "empty", 1, "unreadable"],
    [namespace, "forged", 1, "deployed"],
    [namespace, "huge", 1, "unreadable"],
    [namespace, "odd", 1, "unreadable"],
  ]);
});
