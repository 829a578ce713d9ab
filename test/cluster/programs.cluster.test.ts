/*
 * Runs the kubectl and Helm binaries under `resources` against a test cluster and checks what they
 * print. Both tests share one cluster and one temporary folder: `write` puts JSON files into the
 * folder, and `run` starts a program that reads them. The Helm test hands over the folder itself
 * as the chart, so its templates have to lie below that folder before the release is installed.
 */
import { execFile } from "node:child_process";
import { mkdir, mkdtemp, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { afterAll, beforeAll, expect, it } from "vitest";
import { startCluster, type TestCluster } from "./start-cluster.ts";

// What the application leaves to kubectl and Helm.

let cluster: TestCluster;
let folder: string;

beforeAll(async () => {
  [cluster, folder] = await Promise.all([startCluster(), mkdtemp(join(tmpdir(), "programs-"))]);
});
afterAll(() => Promise.all([cluster.stop(), rm(folder, { recursive: true })]));

/**
 * Rejects when the program exits with an error, and the message then holds what it wrote to
 * stderr, which is what the test for an unknown field matches. `env` replaces the environment and
 * doesn't extend it, so the kubeconfig and Helm settings of whoever runs the tests play no part.
 */
const run = async (program: "kubectl" | "helm", ...options: readonly string[]) => {
  const { stdout } = await promisify(execFile)(
    join("resources", process.arch, program),
    ["--namespace", cluster.namespace, ...options],
    { env: { HOME: folder, KUBECONFIG: cluster.kubeconfig } },
  );

  return stdout;
};

/**
 * JSON is also valid YAML, so the chart's `.yaml` files can be written this way too. A second call
 * with the same name overwrites the file.
 */
const write = async (name: string, content: object) => {
  const path = join(folder, name);
  await writeFile(path, JSON.stringify(content));

  return path;
};

it("lets kubectl apply manifests, also those that leave something out again", async () => {
  const labels = { app: "applied" };
  const [web, side] = ["web", "side"].map((name) => ({ name, image: `${name}:1` }));
  const apply = async (...containers: readonly unknown[]) => {
    const manifest = await write("manifest.json", {
      apiVersion: "apps/v1",
      kind: "Deployment",
      metadata: { name: "applied" },
      spec: {
        selector: { matchLabels: labels },
        template: { metadata: { labels }, spec: { containers } },
      },
    });

    return run("kubectl", "apply", "-f", manifest);
  };

  expect(await apply(web, side)).toContain("created");
  // `side` is left out from here on. kubectl compares with what it applied before and removes that
  // container, so the query for all images gives `web:2` alone.
  expect(await apply({ ...web, image: "web:2" })).toContain("configured");
  expect(await apply({ ...web, image: "web:2" })).toContain("unchanged");
  const images = "jsonpath={.spec.template.spec.containers[*].image}";
  expect(await run("kubectl", "get", "deployment", "applied", "-o", images)).toBe("web:2");
  await expect(apply({ ...web, imageName: "web" })).rejects.toThrow(/unknown field/);
});

it("lets Helm install, upgrade and remove releases", async () => {
  await write("Chart.yaml", { apiVersion: "v2", name: "chart", version: "1.0.0" });
  const values = { kind: "ConfigMap", apiVersion: "v1", metadata: { name: "{{ .Release.Name }}" } };
  await mkdir(join(folder, "templates"));
  // The quotes that JSON puts around the template keep the rendered value a string: `size=1`
  // becomes `"size":"1"`, as the data of a ConfigMap requires.
  await write("templates/one.yaml", { ...values, data: { size: "{{ .Values.size }}" } });
  const readSize = () =>
    run("kubectl", "get", "configmap", "release", "-o", "jsonpath={.data.size}");

  await run("helm", "install", "release", folder, "--set", "size=1", "--wait");
  expect(await readSize()).toBe("1");
  await run("helm", "upgrade", "release", folder, "--set", "size=2", "--wait");
  expect(await readSize()).toBe("2");
  expect(JSON.parse(await run("helm", "list", "-o", "json"))).toMatchObject([
    { name: "release", revision: "2", status: "deployed" },
  ]);
  await run("helm", "rollback", "release", "1");
  expect(await readSize()).toBe("1");
  await run("helm", "uninstall", "release");
  expect(JSON.parse(await run("helm", "list", "-o", "json"))).toEqual([]);
});
