import { execFile } from "node:child_process";
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openApplication } from "../open-application.ts";
import { startStandInAws } from "./stand-in-aws.ts";

it("opens a cluster of an AWS profile, for kubectl too", async () => {
  const aws = await startStandInAws();
  onTestFinished(aws.stop);
  const cluster = await startStandIn({ identify: aws.identify });
  onTestFinished(cluster.stop);
  const [{ cluster: place }] = parse(await readFile(cluster.kubeconfig, "utf8")).clusters;
  aws.world.clusterEndpoint = place.server;
  aws.world.certificateAuthority = place["certificate-authority-data"];

  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await mkdir(join(home, ".aws"));
  await writeFile(
    join(home, ".aws/config"),
    "[profile work]\naws_access_key_id = AKIAWORK\naws_secret_access_key = some-secret\n\n[profile ops]\nsource_profile = work\nrole_arn = arn:aws:iam::444455556666:role/ops\n",
  );
  const { page, close } = await openApplication({
    home,
    environment: { AWS_ENDPOINT_URL: aws.endpoint },
  });
  onTestFinished(close);

  await page.getByRole("treeitem", { name: "ops" }).click();
  await page.getByRole("treeitem", { name: "blue (eu-north-1)" }).click();
  await page.getByRole("treeitem", { name: "Nodes" }).click();
  await page.getByRole("tab", { name: "Nodes" }).waitFor();

  const folder = join(home, "user-data/cloud-kubeconfigs");
  const [kubeconfig = ""] = await readdir(folder);
  const { stdout } = await promisify(execFile)("resources/x64/kubectl", [
    `--kubeconfig=${join(folder, kubeconfig)}`,
    ...["auth", "whoami", "--output=jsonpath={.status.userInfo.username}"],
  ]);
  expect(stdout).toBe("ASIA1");
});
