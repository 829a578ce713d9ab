import { spawn } from "node:child_process";
import { once } from "node:events";
import { cpSync, globSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { homedir, tmpdir } from "node:os";
import { join } from "node:path";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import manifest from "#package.json" with { type: "json" };

// Opens the built application. Who has no cluster yet sees it with the one of our tests, their platform and their
// registry, in a home that ends with it, so that nothing of that stays.

const run = async (environment: NodeJS.ProcessEnv) => {
  const application = spawn(process.execPath, [".", ...process.argv.slice(2)], {
    stdio: "inherit",
    // As the launcher of the packaged application does.
    env: { ...process.env, MALLOC_ARENA_MAX: "1", ...environment },
  });

  for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
    process.on(signal, () => application.kill(signal));
  }

  const [code] = await once(application, "exit");
  process.exitCode = code ?? 1;
};

const runWithCluster = async () => {
  const { startStandIn } = await import("#test/cluster/stand-in/start-stand-in.ts");
  const { startPlatform } = await import("#test/platform/start-platform.ts");
  const { startRegistry } = await import("#test/registry/start-registry.ts");
  const [cluster, platform, registry] = await Promise.all([
    startStandIn({ population: {} }),
    startPlatform(),
    startRegistry(),
  ]);
  const { startAgentRunner } = await import("#test/platform/agent-runner.ts");
  const agentRunner = startAgentRunner(cluster.kubeconfig, platform.relay);
  const home = mkdtempSync(join(tmpdir(), "ostrel-home-"));
  mkdirSync(join(home, ".kube"));
  cpSync(cluster.kubeconfig, join(home, ".kube", "config"));
  console.log(
    "There is no kubeconfig in ~/.kube: Ostrel opens with a cluster to try it on, a platform to sign in to, and a registry of extensions.",
  );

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

const folders = [
  join(homedir(), ".kube"),
  join(createNamedFolders(manifest.productName).get("userData"), "kubeconfigs"),
];
const hasKubeconfig = folders.some((folder) =>
  globSync("*", { cwd: folder, withFileTypes: true }).some((entry) => !entry.isDirectory()),
);

await (hasKubeconfig ? run({}) : runWithCluster());
