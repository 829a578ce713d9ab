/*
 * Tests how the details panel changes and shows role bindings, secrets and pods, against a cluster
 * of its own for each test. Objects are created through the API, handled in the application, and
 * where something was to be written, read back through the API. Most objects end in the name of
 * the cluster's namespace, and rows of tables are found by that ending.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

/**
 * Set anew before each test and shared by the helpers below, so the tests of this file can't run
 * concurrently.
 */
let cluster: TestCluster;
let page: Page;

beforeEach(async () => {
  cluster = await startCluster();
  onTestFinished(cluster.stop);
  const application = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  // Registered after the cluster, so it runs before: the application closes while its cluster is
  // still there.
  onTestFinished(application.close);
  ({ page } = application);
});

/**
 * Each click unfolds what the next one needs. `open("Config", "Secrets")` clicks `road`, `Config`
 * and `Secrets`, in that order.
 */
const open = async (...names: readonly string[]) => {
  for (const name of ["road", ...names]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }
};
const getDetails = () => page.getByTestId("details-panel");
// The details cover the rest of the row.
const clickRow = (name: string) =>
  page
    .getByRole("row")
    .filter({ hasText: `${name}-${cluster.namespace}` })
    .click({ position: { x: 80, y: 10 } });

it("takes a role from whom the user selects, and from nobody else", async () => {
  // No such account is created. The binding to it has to survive the removal of the other subject
  // all the same.
  const missing = { kind: "ServiceAccount", name: "missing", namespace: cluster.namespace };
  const name = `readers-${cluster.namespace}`;
  await cluster.create({
    apiVersion: "rbac.authorization.k8s.io/v1",
    kind: "RoleBinding",
    metadata: { name, labels: { team: "a" } },
    roleRef: { apiGroup: "rbac.authorization.k8s.io", kind: "Role", name: "reader" },
    subjects: [missing, { apiGroup: "rbac.authorization.k8s.io", kind: "User", name: "jane" }],
  });

  await open("Access Control", "Role Bindings");
  await clickRow("readers");
  await getDetails().getByRole("row").filter({ hasText: "jane" }).click();
  await getDetails().getByRole("button", { name: "Remove selected bindings from reader" }).click();
  await page.getByRole("button", { name: "Remove", exact: true }).click();
  await getDetails().getByText("jane").waitFor({ state: "detached" });

  const { body } = await cluster.request(
    "GET",
    `/apis/rbac.authorization.k8s.io/v1/namespaces/${cluster.namespace}/rolebindings/${name}`,
  );
  // An array has to match in full, so `missing` is the only subject left. The label shows that the
  // rest of the binding was kept.
  expect(body).toMatchObject({ metadata: { labels: { team: "a" } }, subjects: [missing] });
});

it("replaces a value that others have changed only once the user knows of it", async () => {
  const path = `/api/v1/namespaces/${cluster.namespace}/secrets/passwords-${cluster.namespace}`;
  const getAdmin = async () => (await cluster.request("GET", path)).body.data.admin;
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: `passwords-${cluster.namespace}` },
    data: { admin: btoa("one") },
  });

  await open("Config", "Secrets");
  await clickRow("passwords");
  // The field takes the value as the API has it, in base64.
  await getDetails().getByRole("textbox", { name: "admin" }).fill(btoa("mine"));
  // Somebody else changes the same key while the form holds an unsaved value, and adds a second
  // key.
  await cluster.request(
    "PATCH",
    path,
    { data: { admin: btoa("theirs"), more: "" } },
    "application/merge-patch+json",
  );
  // The new field tells that the change has reached the form. Saving earlier would test something
  // else.
  await getDetails().getByRole("textbox", { name: "more" }).waitFor();
  await getDetails().getByRole("button", { name: "Save" }).click();
  await getDetails()
    .getByText(`In the cluster now: ${btoa("theirs")}`)
    .waitFor();
  // The first click has only brought up the notice and written nothing. The second, with the
  // notice in view, replaces the value.
  expect(await getAdmin()).toBe(btoa("theirs"));

  await getDetails().getByRole("button", { name: "Save" }).click();
  await expect.poll(getAdmin).toBe(btoa("mine"));
});

it("shows values of secrets only when asked to, and of no other pod", async () => {
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "passwords" },
    data: { admin: btoa("open sesame") },
  });

  // Both pods refer to the same key, so a value still revealed from the first would show up in the
  // second.
  for (const name of ["one", "two"]) {
    await cluster.create({
      apiVersion: "v1",
      kind: "Pod",
      metadata: { name: `${name}-${cluster.namespace}` },
      spec: {
        containers: [
          {
            name: "main",
            image: "busybox",
            env: [
              { name: "ADMIN", valueFrom: { secretKeyRef: { name: "passwords", key: "admin" } } },
            ],
          },
        ],
      },
    });
  }

  await open("Workloads", "Pods");
  await clickRow("one");
  await getDetails().getByText("ADMIN : secret(passwords)").getByRole("button").click();
  await getDetails().getByText("ADMIN : open sesame").waitFor();
  await clickRow("two");
  // The panel has to have moved on to the second pod, as `count` doesn't wait and could otherwise
  // look at the first.
  await getDetails().getByText("Pod: two").waitFor();
  await getDetails().getByText("ADMIN : secret(passwords)").waitFor();
  expect(await getDetails().getByText("open sesame").count()).toBe(0);
});
