/*
 * Drives the application's dialogs as a user would and then asks the cluster what was really
 * stored. The application reaches the cluster over the road, while the checks use
 * `cluster.request`, which has a road of its own. Each test gets a new namespace and a new
 * application, held in the two variables that `beforeEach` fills.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

let cluster: TestCluster;
let page: Page;

beforeEach(async () => {
  cluster = await startCluster();
  onTestFinished(cluster.stop);
  const application = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  // These callbacks run in reverse order, so the application closes before its cluster stops.
  onTestFinished(application.close);
  ({ page } = application);
});

/**
 * Starts at the cluster's own entry, named "road" in its kubeconfig, and goes down one level with
 * each click.
 */
const open = async (...names: readonly string[]) => {
  for (const name of ["road", ...names]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }
};
const getDialog = () => page.getByRole("dialog");
const chooseNamespace = async () => {
  await getDialog().getByLabel("Namespace").fill(cluster.namespace);
  await page.keyboard.press("Enter");
};

it("creates an object once, and stays open with what the cluster refuses", async () => {
  const create = async () => {
    await page.getByRole("button", { name: "Create new Secret" }).first().click();
    await chooseNamespace();
    await getDialog().getByRole("button", { name: "Add to Data" }).click();
    await getDialog().getByLabel("Name", { exact: true }).fill("admin");
    await getDialog().getByLabel("Value", { exact: true }).fill("öpen sesame");
    // The space at the end is typed on purpose: the secret must be stored as "password", without
    // it.
    await getDialog().getByLabel("Secret name *").fill("password ");
    await page.keyboard.press("Enter");
    // The second press comes while the first may still be at work. If it sent another request, the
    // cluster would refuse that one with "already exists".
    await page.keyboard.press("Enter");
  };

  await open("Config", "Secrets");
  await create();
  await page.getByTestId("details-panel").getByText("Secret: password").waitFor();
  expect(await page.getByText("already exists").count()).toBe(0);
  const { body } = await cluster.request(
    "GET",
    `/api/v1/namespaces/${cluster.namespace}/secrets/password`,
  );
  // The ö takes two bytes in UTF-8, so the 11 characters become 12 bytes before Base64. Encoding
  // one byte for each character would give another text.
  expect(body.data).toEqual({ admin: Buffer.from("öpen sesame").toString("base64") });

  await page.keyboard.press("Escape");
  await create();
  await page.getByText("already exists").waitFor();
  // After a refusal the field still holds what the user typed, with its space.
  expect(await getDialog().getByLabel("Secret name *").inputValue()).toBe("password ");
});

it("keeps all of a binding but whom the user adds, also whom others add meanwhile", async () => {
  const joe = { apiGroup: "rbac.authorization.k8s.io", kind: "User", name: "joe" };
  const missing = { kind: "ServiceAccount", name: "missing", namespace: cluster.namespace };
  // Tests may share a real cluster, so the namespace in the name keeps the row filter from finding
  // another test's binding.
  const name = `readers-${cluster.namespace}`;
  await cluster.create({
    apiVersion: "rbac.authorization.k8s.io/v1",
    kind: "RoleBinding",
    metadata: { name, labels: { team: "a" } },
    roleRef: { apiGroup: "rbac.authorization.k8s.io", kind: "Role", name: "reader" },
    subjects: [missing],
  });

  await open("Access Control", "Role Bindings");
  await page
    .getByRole("row")
    .filter({ hasText: name })
    .click({ position: { x: 80, y: 10 } });
  await page.getByRole("button", { name: "Edit bindings of reader" }).click();
  const path = `/apis/rbac.authorization.k8s.io/v1/namespaces/${cluster.namespace}/rolebindings/${name}`;
  // The dialog is open by now and has seen `missing` alone. A merge patch replaces a list as a
  // whole, so `missing` has to be sent again beside `joe`.
  await cluster.request(
    "PATCH",
    path,
    { subjects: [missing, joe] },
    "application/merge-patch+json",
  );
  await getDialog().getByPlaceholder("Bind to User Account ...").fill("jane");
  await page.keyboard.press("Enter");
  await getDialog().getByRole("button", { name: "Update" }).click();
  // Reading the binding any earlier could show it as it was before the update.
  await getDialog().waitFor({ state: "detached" });

  const { body } = await cluster.request("GET", path);
  // Fields not named here, such as an `apiGroup`, may differ, but the list must have exactly these
  // three subjects in this order.
  expect(body).toMatchObject({
    metadata: { labels: { team: "a" } },
    subjects: [missing, joe, { kind: "User", name: "jane" }],
  });
});
