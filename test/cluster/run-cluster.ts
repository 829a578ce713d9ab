import { parseArgs } from "node:util";
import { startStandIn } from "./stand-in/start-stand-in.ts";

// A cluster for looking at the application: `npm run cluster -- --pods 10000 --changes 100`.

const { values } = parseArgs({
  options: { pods: { type: "string" }, changes: { type: "string" } },
});
const cluster = await startStandIn({
  population: { pods: Number(values.pods ?? 0), changes: Number(values.changes ?? 0) },
});
console.log(cluster.kubeconfig);

for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const) {
  process.once(signal, async () => {
    await cluster.stop();
    process.exit();
  });
}
