/*
 * Takes a Helm release through installation, upgrade, rollback and removal in the window.
 * startRepository packs a small chart and serves it from this machine, and expectGreeting tells by
 * the chart's ConfigMap which values really run. The order is fixed, because the greeting goes
 * from hello to open-sesame, then to theirs, back to hello and away, and each step relies on the
 * revision before it.
 */
import { execFile } from "node:child_process";
import { once } from "node:events";
import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished, vi } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

/**
 * Resolved from the working directory, so the tests have to be started where the resources folder
 * lies. On an x64 machine this gives resources/x64/helm.
 */
const helm = resolve("resources", process.arch, "helm");
const run = promisify(execFile);

/** Serves versions 1.0.0 and 2.0.0 of a chart whose only object holds the value "greeting". */
const startRepository = async () => {
  const folder = await mkdtemp(join(tmpdir(), "helm-repository-"));
  const chart = join(folder, "hello");
  await mkdir(join(chart, "templates"), { recursive: true });
  await writeFile(join(chart, "values.yaml"), "greeting: hello # for everybody\n");
  await writeFile(
    join(chart, "templates", "greeting.yaml"),
    "apiVersion: v1\nkind: ConfigMap\nmetadata: { name: greeting }\ndata: { text: {{ .Values.greeting }} }\n",
  );

  // One folder is packed twice with another Chart.yaml, which leaves two archives, hello-1.0.0.tgz
  // and hello-2.0.0.tgz.
  for (const version of ["1.0.0", "2.0.0"]) {
    await writeFile(
      join(chart, "Chart.yaml"),
      `apiVersion: v2\nname: hello\ndescription: Greets\nversion: ${version}\n`,
    );
    await run(helm, ["package", chart, "--destination", folder]);
  }

  // Comes after the packing, because the index lists the archives that it finds in the folder.
  await run(helm, ["repo", "index", folder]);

  // A file that can't be read is answered with an empty body, since a rejection in this handler
  // would have nobody to catch it.
  const server = createServer(async (request, response) =>
    response.end(await readFile(join(folder, request.url ?? "")).catch(() => "")),
  ).listen(0, "127.0.0.1");
  // With port 0 the system picks a free one, which is known only once the server listens.
  await once(server, "listening");
  onTestFinished(async () => {
    server.close();
    await rm(folder, { recursive: true });
  });

  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
};

it("installs a chart, upgrades it, goes back and removes it", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const repository = await startRepository();
  const { page, home, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  const openPage = async (...titles: readonly string[]) => {
    for (const title of titles) {
      await page.getByRole("treeitem", { name: title, exact: true }).click();
    }
  };
  // Takes the last button of that name, as the page and what has opened over it can both have one,
  // such as Install or Rollback.
  const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
  // Polls, because the cluster changes some time after the click. With undefined it waits until
  // the ConfigMap is gone, as the answer then has no data.
  const expectGreeting = (text: string | undefined) =>
    vi.waitFor(async () => {
      const path = `/api/v1/namespaces/${cluster.namespace}/configmaps/greeting`;
      expect((await cluster.request("GET", path)).body.data?.text).toBe(text);
    }, 10_000);
  const release = page.locator('[data-row$="/hi"]');
  const choose = async (label: string) => {
    await release.getByLabel("More").click();
    await page.getByRole("menuitem", { name: label }).click();
  };

  await openPage("road", "Helm", "Charts");
  await press("Add Custom Helm Repo");
  await page.getByPlaceholder("Enter a name").fill("local");
  await page.getByPlaceholder("https://charts.example.com/stable").fill(repository);
  await press("Add");

  await page.getByText("Greets").click();
  await press("Install");
  await page.getByRole("combobox", { name: "Namespace" }).fill(cluster.namespace);
  await page.getByRole("option", { name: cluster.namespace }).click();
  await page.getByPlaceholder("Name (optional)").fill("hi");
  await press("Install");
  await page.getByText("hi is installed in").waitFor();
  await page.reload();
  await press("View release");
  await page.getByText("hello-2.0.0").waitFor();
  await expectGreeting("hello");

  // Another chart of the same name, as far as Ostrel knows, must not take the release's place by itself.
  const index = join(home, ".cache", "helm", "repository", "local-index.yaml");
  const indexed = await readFile(index, "utf8");
  // The index now knows 3.0.0 in place of 2.0.0, the version that the release runs. So no version
  // may be preselected, and Save stays disabled until the user has picked one.
  await writeFile(index, indexed.replaceAll("2.0.0", "3.0.0"));
  await press("Upgrade");
  await page.getByText("No repository has hello 2.0.0. Upgrade to:").waitFor();
  expect(await page.getByRole("button", { name: "Save", exact: true }).isEnabled()).toBe(false);
  await page.getByRole("combobox", { name: "Version" }).click();
  await page.getByRole("option", { name: "local/3.0.0" }).click();
  expect(await page.getByRole("button", { name: "Save", exact: true }).isEnabled()).toBe(true);
  // Put back before anything is saved, since the changed index names an archive hello-3.0.0.tgz
  // that the repository does not have.
  await writeFile(index, indexed);

  await page.locator(".EditorPanel .view-lines").click();
  await page.keyboard.type("greeting: open-sesame");
  // The typed values are not saved yet and still have to be in the editor after the reload.
  await page.evaluate(() => location.reload());
  await page.locator(".EditorPanel", { hasText: "open-sesame" }).waitFor();
  await press("Save");
  await expectGreeting("open-sesame");
  // The installation was revision 1, so the upgrade is revision 2.
  await release.getByText("2", { exact: true }).waitFor();
  // Files that go away meanwhile are a failure to grep.
  await vi.waitFor(() => {
    const found = run("grep", ["--recursive", "--files-with-matches", "open-sesame", home]);

    // grep ends with 1 if nothing matches and with 2 on an error. Only the first is accepted, so
    // the values that were kept for the reload must be gone from all files of the home.
    return expect(found).rejects.toMatchObject({ code: 1, stdout: "" });
  }, 10_000);

  await choose("Rollback");
  await page
    .getByRole("dialog")
    .getByText(/^1 - hello-2.0.0/)
    .waitFor();
  // Somebody else upgrades while the dialog is open, which makes revision 3. The first Rollback
  // must then only tell of it and leave "theirs" running; the second one goes through to the
  // greeting of revision 1.
  await run(helm, [
    ...["upgrade", "hi", "hello", "--repo", repository, "--set", "greeting=theirs"],
    ...["--kubeconfig", cluster.kubeconfigOfRoad, "--namespace", cluster.namespace],
  ]);
  await press("Rollback");
  await page.getByText("Others have changed the release meanwhile.").waitFor();
  await expectGreeting("theirs");
  await press("Rollback");
  await expectGreeting("hello");
  // What was sent is no change of the user's any more: the tab shows what runs.
  await page.locator(".EditorPanel", { hasText: "open-sesame" }).waitFor({ state: "detached" });

  await choose("Delete");
  await press("Remove");
  await release.waitFor({ state: "detached" });
  await expectGreeting(undefined);
});
