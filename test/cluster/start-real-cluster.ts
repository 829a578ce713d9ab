import { spawn } from "node:child_process";
import { once } from "node:events";
import { createInterface } from "node:readline";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    /** The kubeconfig of the cluster that `TEST_CLUSTER` started, in the project that runs on it. */
    realCluster: string | undefined;
  }
}

/** One real cluster for all tests of a run, which takes seconds to start. */
export default async ({ provide }: TestProject) => {
  const program = spawn(process.env.TEST_CLUSTER ?? "", { stdio: ["ignore", "pipe", "inherit"] });
  const ended = once(program, "exit");
  const [kubeconfig] = await Promise.race([once(createInterface(program.stdout), "line"), ended]);

  if (typeof kubeconfig !== "string") {
    throw new Error(`${process.env.TEST_CLUSTER} did not start a cluster`);
  }

  provide("realCluster", kubeconfig.trim());

  return async () => {
    program.kill();
    await ended;
  };
};
