import { expect, it, onTestFinished } from "vitest";
import { serveKinds } from "#test/cluster/serve-kinds.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

const group = "aquasecurity.github.io";

it("shows which image has a fault, in which packages, and forgets it with its report", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await serveKinds(
    cluster,
    [group, "v1alpha1"],
    "VulnerabilityReport",
    "ExposedSecretReport",
    "ConfigAuditReport",
  );
  const image = `shop-${cluster.namespace}`;
  await cluster.create({
    apiVersion: "v1",
    kind: "Pod",
    metadata: { name: "shop" },
    spec: { containers: [{ name: "main", image: `registry.example.com/${image}:1.2` }] },
  });
  await cluster.create({
    apiVersion: `${group}/v1alpha1`,
    kind: "VulnerabilityReport",
    metadata: { name: "pod-shop-main" },
    report: {
      registry: { server: "registry.example.com" },
      artifact: { repository: image, tag: "1.2" },
      summary: { criticalCount: 2 },
      vulnerabilities: ["openssl", "libssl3"].map((resource) => ({
        vulnerabilityID: "CVE-2026-1111",
        severity: "CRITICAL",
        title: "Remote code execution in a handshake",
        resource,
        installedVersion: "3.0.1",
        fixedVersion: "3.0.16",
      })),
    },
  });
  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  for (const name of ["road", "Security Center", "Images"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  const row = page.getByRole("row").filter({ hasText: image });
  await row.getByLabel("2 critical").click({ position: { x: 1, y: 1 } });
  const details = page.getByTestId("details-panel");
  await details.getByText(/^Image: /).waitFor();
  await details.getByRole("button", { name: "Vulnerabilities" }).click();
  await details.getByText("openssllibssl3").waitFor();
  expect(await details.getByText("CVE-2026-1111").count()).toBe(1);

  await cluster.request(
    "DELETE",
    `/apis/${group}/v1alpha1/namespaces/${cluster.namespace}/vulnerabilityreports/pod-shop-main`,
  );
  await row.getByText("Not scanned").first().waitFor();

  await cluster.request("DELETE", `/api/v1/namespaces/${cluster.namespace}/pods/shop`);
  await details.getByText("This Image no longer exists in the cluster.").waitFor();
});
