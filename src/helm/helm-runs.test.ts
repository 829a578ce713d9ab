/*
 * Sends helm requests from a window to a main process and checks what reaches the helm program. In
 * the place of helm runs a shell script that appends its arguments and then its standard input to
 * a log. The setup before a test makes a new folder with that script, a repositories file and an
 * empty log, then connects the two processes, which the tests reach through the shared variable
 * for the window. One table compares the log with the expected command and input. The other passes
 * values that look like options, and expects a rejection and an empty log.
 */
import { createHash } from "node:crypto";
import { chmod, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, it } from "vitest";
import { pathToBundledBinaryInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { result } from "#core/utilities/results/result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { requestHelmChartValuesInjectionToken } from "./charts/contracts.ts";
import { helmApiFeature } from "./feature.ts";
import { helmFeatureForMain } from "./main/feature.ts";
import { helmBinaryChecksumInjectionToken } from "./program/main/contracts.ts";
import {
  requestDeleteHelmReleaseInjectionToken,
  requestHelmReleaseRollbackInjectionToken,
  requestHelmReleaseUpdateInjectionToken,
  requestInstallHelmChartInjectionToken,
} from "./releases/contracts.ts";
import { addHelmRepositoryInjectionToken } from "./repositories/contracts.ts";

let folder: string;
let window: Container;

/** Writes down how it is run. */
const getHelm = (log: string, repositories: string) => `#!/bin/sh
if [ "$1" = env ]; then echo 'HELM_REPOSITORY_CONFIG="${repositories}"'; exit; fi
echo "$*" >> ${log}
cat >> ${log}
echo '{ "name": "web", "namespace": "apps", "info": {} }'
`;

beforeEach(async () => {
  folder = await createTemporaryFolder();
  const program = join(folder, "helm");
  const repositories = join(folder, "repositories.yaml");
  // The text is kept in a variable because it is used twice: written to disk as the program, and
  // hashed below for the expected checksum. A change to the script thus changes both together.
  const helm = getHelm(join(folder, "log"), repositories);
  await writeFile(program, helm);
  // Without the executable bit the system would refuse to start the script.
  await chmod(program, 0o755);
  await writeFile(repositories, "repositories: [{ name: stable, url: https://example.com }]");
  // The log has to exist even if helm is not run. The tests that expect no run read it, and would
  // fail on a missing file instead of finding it empty.
  await writeFile(join(folder, "log"), "");

  ({ window } = await connectClusterProcesses({
    folder,
    main: [helmFeatureForMain],
    window: [helmApiFeature],
    prepare: (di) => {
      substitute(di, pathToBundledBinaryInjectionToken, program);
      substitute(
        di,
        helmBinaryChecksumInjectionToken.for("linux").for("x64"),
        createHash("sha256").update(helm).digest("hex"),
      );
      // Whatever cluster is asked for, the path is /config, so the expected commands on releases
      // end with it and no cluster is needed.
      substitute(di, ensureKubeconfigFileInjectionToken, async () => result.ok("/config"));
    },
  }));
});

const values = "password: open-sesame\n";
const nginx = { chart: "nginx", repo: "stable", version: "15.0.0", values };
const ofWeb = "--namespace apps --kubeconfig /config";
/**
 * Empty strings and false are expected to give no option: the command below has --ca-file, but
 * nothing for the key, the certificate or skipping verification.
 */
const repository = {
  name: "private",
  url: "https://example.com",
  cacheFilePath: "",
  username: "anna",
  password: "open-sesame",
  insecureSkipTlsVerify: false,
  caFile: "/ca.pem",
  keyFile: "",
  certFile: "",
};

/**
 * These are functions because the tables below are built while the file loads, when there is no
 * window yet. Injecting inside the call also picks the window of the current test.
 */
const update = () => window.inject(requestHelmReleaseUpdateInjectionToken, "some-cluster");
const install = () => window.inject(requestInstallHelmChartInjectionToken, "some-cluster");
const add = () => window.inject(addHelmRepositoryInjectionToken);

// The expected text is one line of arguments joined by spaces, followed by the input exactly as it
// came. For the upgrade, the values end with their own line break. The password of the repository
// comes without one, so that row ends right after it.
it.each<[what: string, act: () => Promise<unknown>, expected: string]>([
  [
    "an upgrade from a repository",
    () => update()("web", "apps", nginx),
    `upgrade web stable/nginx --version 15.0.0 --values - ${ofWeb}\n${values}`,
  ],
  [
    "an upgrade from this computer",
    () => update()("web", "apps", { localChartPath: "/charts/nginx", values }),
    `upgrade web /charts/nginx --values - ${ofWeb}\n${values}`,
  ],
  [
    "an installation without a name",
    () => install()({ ...nginx, name: "", namespace: "apps" }),
    `install stable/nginx --version 15.0.0 --generate-name --values - --output json ${ofWeb}\n${values}`,
  ],
  [
    "a repository with a password",
    () => add()(repository),
    "repo add private https://example.com --username anna --password-stdin --ca-file /ca.pem\nopen-sesame",
  ],
])("gives helm for %s no secret but on its input", async (_, act, expected) => {
  await act();

  // Comparing the whole log also shows that helm ran just once, apart from calls of env, which the
  // script answers before it logs.
  expect(await readFile(join(folder, "log"), "utf8")).toBe(expected);
});

/**
 * The leading dashes would make a command line parser read this as an option rather than as a
 * name.
 */
const evil = "--post-renderer=/bin/sh";

it.each<[what: string, act: () => Promise<unknown>]>([
  ["the name of a release", () => update()(evil, "apps", nginx)],
  ["a namespace", () => update()("web", evil, nginx)],
  ["a version", () => update()("web", "apps", { ...nginx, version: evil })],
  ["the place of a chart", () => update()("web", "apps", { localChartPath: evil, values })],
  ["the name of a new release", () => install()({ ...nginx, name: evil, namespace: "apps" })],
  ["the name of a repository", () => add()({ ...repository, name: evil })],
  ["an address", () => add()({ ...repository, url: evil })],
  [
    "a release to roll back",
    () => window.inject(requestHelmReleaseRollbackInjectionToken, "c")(evil, "apps", 1),
  ],
  [
    "a release to delete",
    () =>
      window.inject(requestDeleteHelmReleaseInjectionToken, "c")({ name: evil, namespace: "apps" }),
  ],
  [
    "a version to read",
    () => window.inject(requestHelmChartValuesInjectionToken)("stable", "nginx", evil),
  ],
])("does not run helm when %s looks like an option", async (_, act) => {
  // The message has to contain the refused value, so a failure for some unrelated reason does not
  // pass.
  await expect(act()).rejects.toThrow(evil);

  // A rejection alone could also come after helm has run. The empty log rules out a run with any
  // command but env.
  expect(await readFile(join(folder, "log"), "utf8")).toBe("");
});
