/*
 * Checks how images and roles get their findings from reports, using real stores that are filled
 * by hand instead of by a cluster. `start` wires the stores around an OciImageStore, `fill`
 * replaces the contents of a store, and the tests then read the values derived from it. Several
 * tests fill a store repeatedly to see that results follow when reports come and go. The last two
 * check plain functions without any store.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { KubeObject } from "#kube/api/kube-object.ts";
import { Node } from "#kube/kinds/node/node.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { Secret } from "#kube/kinds/secret/secret.ts";
import { NamespacedKubeObjectStore } from "#kube/stores/namespaced-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import { getLayerHistory } from "./image-manifests.ts";
import { mergeVulnerabilities } from "./merge-vulnerabilities.ts";
import { OciImage } from "./oci-image.ts";
import { OciImageStore } from "./oci-image-store.ts";
import { RegistryVulnerability, RegistryVulnerabilityStore } from "./registry-vulnerabilities.ts";
import {
  getReportsAboutFirst,
  OperatorExposedSecretStore,
  OperatorVulnerabilityStore,
} from "./report-stores.ts";
import {
  ClusterRbacAssessmentReport,
  ExposedSecretReport,
  RbacAssessmentReport,
  VulnerabilityReport,
} from "./reports.ts";
import { fill, getTestApi, getTestParser, storeDependencies } from "./stores.fixture.ts";
import { RoleStore } from "./trivy-resource-stores.ts";
import { RbacAssessment } from "./trivy-resources.ts";

/**
 * A full-length SHA-256 digest has 64 hexadecimal digits.
 */
const digest = `sha256:${"a".repeat(64)}`;

/**
 * Each test gets stores of its own, so nothing that one fills can show up in another. The stores
 * are empty and not loaded at first, which is why an image begins as "loading".
 */
const start = () => {
  const podStore = new NamespacedKubeObjectStore(storeDependencies, getTestApi(Pod));
  const secretStore = new NamespacedKubeObjectStore(storeDependencies, getTestApi(Secret));
  const reports = new OperatorVulnerabilityStore(
    storeDependencies,
    getTestApi(VulnerabilityReport),
  );
  // A MobX box, so that values derived from it follow when a test switches the operator off.
  const hasOperator = observable.box(true);
  const getRegistryVulnerabilities = vi.fn();

  const images = new OciImageStore(
    {
      ...storeDependencies,
      podStore,
      secretStore,
      nodeStore: new NonNamespacedKubeObjectStore(storeDependencies, getTestApi(Node)),
      trivyOperatorStore: reports,
      operatorExposedSecretStore: new OperatorExposedSecretStore(
        storeDependencies,
        getTestApi(ExposedSecretReport),
      ),
      registryVulnerabilityStore: new RegistryVulnerabilityStore(
        { ...storeDependencies, getRegistryVulnerabilities },
        getTestApi(RegistryVulnerability),
      ),
      parseImageName: getTestParser(),
      hasOperator,
      // There is nothing to load, as the tests fill the stores themselves. The inner function
      // stands for the unsubscribing that callers expect.
      subscribeStores: () => () => {},
    },
    getTestApi(OciImage),
  );

  // Puts a single pod with one container into the store and returns its image, which is therefore
  // the first. `spec` is spread after the containers, so it can add fields such as
  // imagePullSecrets. Without an imageID the digest of the image stays unknown.
  const run = (image: string, spec: object = {}, imageID?: string) => {
    fill(podStore, {
      metadata: { name: "web", namespace: "shop" },
      ...{
        spec: { containers: [{ name: "main", image }], ...spec },
        status: { containerStatuses: [{ name: "main", imageID }] },
      },
    });
    images.subscribe();

    return images.items[0] as OciImage;
  };

  return { run, images, reports, podStore, secretStore, hasOperator };
};

/**
 * The list is empty by default, not absent, so a report that matches counts as a scan without
 * findings.
 */
const getReport = (server: string, artifact: object, vulnerabilities: readonly object[] = []) => ({
  metadata: { name: "some-report", namespace: "shop" },
  report: { registry: { server }, artifact, vulnerabilities },
});

// Each row has the name that the pod uses, a report, and whether the two belong together. The rows
// cover the short form of Docker Hub names, where "nginx" is "library/nginx", a match by digest
// alone, another registry, a repository path cut short, and another port.
it.each([
  ["nginx:1.29", getReport("index.docker.io", { repository: "library/nginx", tag: "1.29" }), true],
  [
    "nginx:1.29",
    // The image's own id, which no pod knows.
    getReport("index.docker.io", { repository: "library/nginx", tag: "1.29", digest: "sha256:b" }),
    true,
  ],
  ["nginx", getReport("index.docker.io", { repository: "library/nginx", digest }), true],
  ["nginx:1.29", getReport("reg.corp", { repository: "library/nginx", tag: "1.29" }), false],
  ["reg:5000/p/q/app:1", getReport("reg:5000", { repository: "p/q/app", tag: "1" }), true],
  ["reg:5000/p/q/app:1", getReport("reg:5000", { repository: "p/q", tag: "1" }), false],
  ["reg:5000/p/q/app:1", getReport("reg:5001", { repository: "p/q/app", tag: "1" }), false],
])("finds the report about %s", (name, report, isFound) => {
  const { run, reports } = start();
  // The repository in the imageID never fits the report, so the rows show that the name comes from
  // the spec of the container, and only the digest from here.
  const image = run(name, {}, `some-mirror/image@${digest}`);
  fill(reports, report);

  // The store has been filled, so a report that does not fit leaves "unknown", not "loading".
  expect(image.vulnerabilities.get().status).toBe(isFound ? "scanned" : "unknown");
});

it("takes a report by its tag only where no other image has the digest that it names", () => {
  const { images, reports, podStore } = start();
  // Both pods name the same tag but have pulled different images, as happens when a tag moves
  // between two pulls.
  const newDigest = `sha256:${"b".repeat(64)}`;
  const getPod = (name: string, pulled: string) => ({
    metadata: { name, namespace: "shop" },
    spec: { containers: [{ name: "main", image: "nginx:1.29" }] },
    status: { containerStatuses: [{ name: "main", imageID: `docker.io/library/nginx@${pulled}` }] },
  });
  const getStates = () =>
    images.items.map((image) => {
      const { status, imageMatch } = image.vulnerabilities.get();

      return [image.metadata.digest, status, imageMatch];
    });
  // The report has the tag of both images but the digest of the old one.
  fill(reports, getReport("index.docker.io", { repository: "library/nginx", tag: "1.29", digest }));
  fill(podStore, getPod("old", digest), getPod("new", newDigest));
  images.subscribe();

  // The old image matches by digest. The new one would match by tag, but the digest in the report
  // is that of another known image, so it gets nothing.
  expect(getStates()).toEqual([
    [digest, "scanned", "digest"],
    [newDigest, "unknown", undefined],
  ]);

  // This leaves only the new pod. No image has the digest of the report any more, so its tag is
  // good enough, and the match is marked as "tag".
  fill(podStore, getPod("new", newDigest));
  expect(images.getImagesOfPods(podStore.items)[0]?.vulnerabilities.get()).toMatchObject({
    status: "scanned",
    imageMatch: "tag",
  });
});

it("goes by the newest of the reports about an image", () => {
  const { run, reports } = start();
  const image = run("nginx:1.29");
  // The newest stands in the middle, so taking simply the first or the last report would fail.
  const times = ["2027-01-01T08:00:00Z", "2027-01-03T08:00:00Z", "2027-01-02T08:00:00Z"];

  fill(
    reports,
    ...times.map((updateTimestamp) => ({
      metadata: { name: `report-${updateTimestamp}`, namespace: "shop" },
      report: {
        registry: { server: "index.docker.io" },
        artifact: { repository: "library/nginx", tag: "1.29" },
        updateTimestamp,
        vulnerabilities: [],
      },
    })),
  );

  expect(image.vulnerabilities.get().scanDate).toBe(times[1]);
});

it("finds the reports of all containers of an object, and none of its earlier versions", () => {
  const secrets = new OperatorExposedSecretStore(
    storeDependencies,
    getTestApi(ExposedSecretReport),
  );
  // The order matters, as the first owner with reports wins: "idle" has none and is passed over,
  // "current" has two, and "old" is not reached.
  const owners = ["idle", "current", "old"].map(
    (uid) => new KubeObject({ metadata: { uid, name: uid, namespace: "shop" } }),
  );
  // No report content is needed here, since the lookup goes by the uid in the owner references.
  const getReportOf = (uid: string, container: string) => ({
    metadata: { name: `${uid}-${container}`, namespace: "shop", ownerReferences: [{ uid }] },
  });

  // The report of the old owner is filled in first, so the result cannot come from the order in
  // the store.
  fill(
    secrets,
    getReportOf("old", "main"),
    getReportOf("current", "agent"),
    getReportOf("current", "main"),
  );

  expect(getReportsAboutFirst(secrets, owners).map((report) => report.getName())).toEqual([
    "current-agent",
    "current-main",
  ]);
});

it("calls only a scanned image clean", () => {
  const { run, reports, hasOperator } = start();
  const image = run("nginx:1.29");
  const getStatus = () => image.vulnerabilities.get().status;
  // Nothing has been filled yet, so the reports may still be on their way.
  expect(getStatus()).toBe("loading");

  reports.failedLoading = true;
  expect(getStatus()).toBe("unreadable");

  reports.failedLoading = false;
  // Filling with nothing marks the store as loaded and empty. The image has then no report, which
  // must not look like a scan without findings.
  fill(reports);
  expect(getStatus()).toBe("unknown");

  // Without an operator there is no report to wait for, and the status is "unknown" as well.
  hasOperator.set(false);
  expect(getStatus()).toBe("unknown");
  hasOperator.set(true);

  // The worst is neither first nor last, so the checks below depend on real sorting. The index
  // becomes the id: CVE-0 is LOW, CVE-1 CRITICAL and CVE-2 LOW.
  const severities = ["LOW", "CRITICAL", "LOW"];
  fill(
    reports,
    getReport(
      "index.docker.io",
      { repository: "library/nginx", tag: "1.29" },
      severities.map((severity, index) => ({ vulnerabilityID: `CVE-${index}`, severity })),
    ),
  );
  // The report has no summary, so these counts come from counting the findings themselves.
  expect(image.vulnerabilities.get()).toMatchObject({
    status: "scanned",
    highestSeverity: "CRITICAL",
    counts: { CRITICAL: 1, LOW: 2 },
  });
  // CVE-1 moves to the front, and the two LOW ones stay in the order in which they were reported.
  expect(image.vulnerabilities.get().items.map(({ vulnerabilityID }) => vulnerabilityID)).toEqual([
    "CVE-1",
    "CVE-0",
    "CVE-2",
  ]);

  // An image does not stay "scanned" once its report is gone.
  fill(reports);
  expect(getStatus()).toBe("unknown");
});

it("takes the first pull secret that is for the registry of the image", async () => {
  const { run, images, secretStore } = start();
  // In the order of the pod: "missing" is never put into the store, "broken" holds no valid
  // base64, "other" is for the same host without the port, and "right" fits. "late" would fit too,
  // but comes after it.
  const names = ["missing", "broken", "other", "right", "late"];
  const getSecret = (name: string, value: string) => ({
    metadata: { name, namespace: "shop" },
    data: { ".dockerconfigjson": value },
  });
  // The form of a Docker config in a secret: JSON in base64, with the registries as keys of
  // `auths`.
  const encode = (registry: string) => btoa(JSON.stringify({ auths: { [registry]: {} } }));
  const image = run("reg.corp:5000/app", { imagePullSecrets: names.map((name) => ({ name })) });
  fill(
    secretStore,
    getSecret("broken", "%"),
    getSecret("other", encode("reg.corp")),
    getSecret("right", encode("https://reg.corp:5000")),
    getSecret("late", encode("reg.corp:5000")),
  );

  // The key of this secret has a scheme in front, which must not keep it from matching. The
  // secrets before it must be passed over without an error.
  expect(await images.getImagePullCredentials(image.getId())).toMatchObject({
    secretName: "right",
  });
});

it("shows roles of one name in all their namespaces, and forgets them with their reports", async () => {
  const namespaced = new NamespacedKubeObjectStore(
    storeDependencies,
    getTestApi(RbacAssessmentReport),
  );
  const ofCluster = new NonNamespacedKubeObjectStore(
    storeDependencies,
    getTestApi(ClusterRbacAssessmentReport),
  );
  const roles = new RoleStore(
    {
      ...storeDependencies,
      operatorCrdStore: namespaced,
      operatorClusterRbacAssessmentStore: ofCluster,
      hasOperator: observable.box(true),
      subscribeStores: () => () => {},
    },
    getTestApi(RbacAssessment),
  );
  // All roles get the same name, so only the namespace can tell them apart.
  const getRole = (namespace: string, criticalCount: number) => ({
    metadata: { name: "role-reader", namespace },
    report: { summary: { criticalCount } },
  });
  fill(namespaced, getRole("shop", 1), getRole("data", 0));
  // This one has no report content at all and still has to appear as a role, without findings.
  fill(ofCluster, { metadata: { name: "clusterrole-admin" } });
  // The subscription keeps the roles in step with the two report stores until `stop` is called at
  // the end.
  const stop = roles.subscribe();
  const getRoles = () =>
    roles.items.map((role) => [role.kind, role.getNs(), role.hasVulnerabilities()]);

  expect(getRoles()).toEqual([
    ["RbacAssessment", "shop", true],
    ["RbacAssessment", "data", false],
    ["ClusterRbacAssessment", undefined, false],
  ]);
  expect(roles.isLoaded).toBe(true);

  // The report from "shop" is now gone, so its role has to go as well: three roles become two.
  fill(namespaced, getRole("data", 0));
  // Polling allows for the roles following their reports with a delay.
  await expect.poll(() => getRoles().length).toBe(2);

  // One source fails while the other still has its report. The failure is passed on, yet the roles
  // count as loaded, so those that are known remain usable.
  runInAction(() => Object.assign(ofCluster, { isLoaded: false, failedLoading: true }));
  await expect.poll(() => roles.failedLoading).toBe(true);
  expect(roles.isLoaded).toBe(true);

  // With both sources emptied in one action, nothing is left to show, and the roles no longer
  // count as loaded.
  runInAction(() => [namespaced, ofCluster].map(({ itemsState }) => itemsState.clear()));
  await expect.poll(() => roles.isLoaded).toBe(false);
  stop();
});

it("names all packages of an image that have the same fault", () => {
  const getRecord = (resource: string, severity: string, fixedVersion: string) => ({
    vulnerabilityID: "CVE-1",
    title: "Some fault",
    primaryLink: "",
    installedVersion: "1",
    resource,
    severity,
    fixedVersion,
  });

  // Two records with one id become one entry with two packages. It takes the worse severity, HIGH,
  // although the LOW record comes first, and each package keeps its own fixed version.
  expect(
    mergeVulnerabilities([getRecord("bash", "LOW", ""), getRecord("openssl", "HIGH", "2")]),
  ).toMatchObject([
    {
      vulnerabilityID: "CVE-1",
      severity: "HIGH",
      packages: [
        { resource: "bash", fixedVersion: "" },
        { resource: "openssl", fixedVersion: "2" },
      ],
    },
  ]);
});

it("gives the layers of an image to the steps that have made them", () => {
  // A step marked like this changed only the configuration and has no layer of its own.
  const empty = { empty_layer: true };

  // Steps without a layer are skipped when layers are handed out: "first" gets "a" and "last" gets
  // "b", although "last" is the third step. Layer "a" has size 0 and must still be given to its
  // step, as only the mark tells which steps are empty.
  expect(
    getLayerHistory(
      {
        schemaVersion: 2,
        layers: [
          { digest: "a", size: 0 },
          { digest: "b", size: 2 },
        ],
      },
      { history: [{ comment: "first" }, empty, { comment: "last" }, empty] },
    ),
  ).toEqual([
    { comment: "first", digest: "a", size: 0 },
    empty,
    { comment: "last", digest: "b", size: 2 },
    empty,
  ]);
});
