import { spawn } from "node:child_process";
import { once } from "node:events";
import { cpSync, globSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { connect } from "node:net";
import { homedir, tmpdir } from "node:os";
import { basename, join } from "node:path";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import manifest from "#package.json" with { type: "json" };
import { readKubeconfig } from "#test/cluster/kubeconfigs.ts";

// Opens the built application. Who has no cluster yet gets a small one to try it on, while this runs. With "demo" as
// its first word it opens in a home that ends with it, beside a platform to sign in to and a registry of extensions.

const isDemo = process.argv[2] === "demo";

const run = async (environment: NodeJS.ProcessEnv = {}) => {
  const application = spawn(process.execPath, [".", ...process.argv.slice(isDemo ? 3 : 2)], {
    stdio: "inherit",
    // The arena setting is that of the packaged application's launcher.
    env: { LOG_LEVEL: "warn", ...process.env, MALLOC_ARENA_MAX: "1", ...environment },
  });

  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
    process.on(signal, () => application.kill(signal));
  }

  const [code] = await once(application, "exit");
  process.exitCode = code ?? 1;
};

const startSmallCluster = async (name: string) => {
  const { startStandIn } = await import("#test/cluster/stand-in/start-stand-in.ts");

  return startStandIn({ name, population: {} });
};

const runDemo = async () => {
  const { startPlatform } = await import("#test/platform/start-platform.ts");
  const { startRegistry } = await import("#test/registry/start-registry.ts");
  const [cluster, platform, registry] = await Promise.all([
    startSmallCluster("demo"),
    startPlatform(),
    startRegistry(),
  ]);
  const { startAgentRunner } = await import("#test/platform/agent-runner.ts");
  const agentRunner = startAgentRunner(cluster.kubeconfig, platform.relay);
  const home = mkdtempSync(join(tmpdir(), "ostrel-home-"));
  mkdirSync(join(home, ".kube"));
  cpSync(cluster.kubeconfig, join(home, ".kube", "config"));

  try {
    await run({
      ...platform.environment,
      ...registry.environment,
      HOME: home,
      XDG_CONFIG_HOME: undefined,
      XDG_DATA_HOME: undefined,
    });
  } finally {
    agentRunner.stop();
    await Promise.all([cluster.stop(), platform.stop(), registry.stop()]);
    rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  }
};

const pastedKubeconfigs = join(
  createCommandLine().valueOf("user-data-dir") ||
    createNamedFolders(manifest.productName).get("userData"),
  "kubeconfigs",
);
/** Beside the kubeconfigs that were pasted, where the application finds it by itself. */
const trialKubeconfig = join(pastedKubeconfigs, "trial");

const hasKubeconfig = () =>
  [join(homedir(), ".kube"), pastedKubeconfigs].some((folder) =>
    globSync("*", { cwd: folder, withFileTypes: true }).some(
      (entry) => !entry.isDirectory() && entry.name !== basename(trialKubeconfig),
    ),
  );

/** Whether another run, which has not ended, has brought its cluster along. */
const isTrialRunning = async () => {
  try {
    const { hostname, port } = new URL(readKubeconfig(trialKubeconfig).server);
    const socket = connect(Number(port), hostname);
    await once(socket, "connect");
    socket.destroy();

    return true;
  } catch {
    return false;
  }
};

const runWithTrial = async () => {
  const cluster = await startSmallCluster("trial");
  mkdirSync(pastedKubeconfigs, { recursive: true });
  cpSync(cluster.kubeconfig, trialKubeconfig);
  console.log(
    'There is no kubeconfig in ~/.kube: Ostrel brings a small cluster, "trial", which ends with it. All else that you do is kept.',
  );

  try {
    await run();
  } finally {
    rmSync(trialKubeconfig, { force: true });
    await cluster.stop();
  }
};

if (isDemo) {
  await runDemo();
} else if (await isTrialRunning()) {
  await run();
} else {
  // A run that was killed has left it.
  rmSync(trialKubeconfig, { force: true });
  await (hasKubeconfig() ? run() : runWithTrial());
}
