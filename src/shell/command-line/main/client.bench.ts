/*
 * Times one call of the client program against a bare start of Node, which shows how much of the
 * time is the cost of starting a process. The application runs in this same process and listens on
 * a socket in a temporary folder, and each measured run starts a child process that finds the
 * socket through its environment. The command has to be registered before the comparison, and the
 * application closes before the folder with its socket is removed.
 */
import { execFile } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { promisify } from "node:util";
import { computed } from "mobx";
import { test } from "vitest";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { cliSocketInjectionToken } from "../contracts.ts";
import { getCliProgram } from "../places.ts";
import { registerCommandInjectionToken } from "./contracts.ts";
import { ostrelCliMainFeature } from "./feature.ts";
import { startSocketServerInjectable } from "./serving.ts";

const client = join("resources", getCliProgram(process.platform, process.arch));

test("a token for kubectl", { timeout: 120_000 }, async ({ bench }) => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-cli-"));
  const path = join(folder, "cli.sock");
  const di = getMainDiForUnitTesting({ additionalFeatures: [ostrelCliMainFeature] });
  // The container for tests comes with a server that opens no socket, so the real one has to be
  // back before the application starts.
  di.unoverride(startSocketServerInjectable);
  di.permitSideEffects();
  di.override(cliSocketInjectionToken, () => computed(() => ({ path, address: path })));
  await di.inject(startApplicationInjectionToken)();
  await di.inject(registerCommandInjectionToken)({
    use: "get-token",
    short: "",
    long: "",
    flags: [],
    run: async ({ stdout }) => void stdout.write('{"kind":"ExecCredential"}\n'),
  });

  const env = { ...process.env, OSTREL_CLI_API_SOCKET: path };
  const run = async (program: string, ...parameters: readonly string[]) => {
    await promisify(execFile)(program, parameters, { env });
  };

  // With a time of 0 the count alone decides when measuring ends, so both sides get 40 runs
  // however fast they are.
  await bench.compare(
    bench("the command-line client", () => run(client, "get-token")),
    bench("node -e 0", () => run(process.execPath, "-e", "0")),
    { iterations: 40, time: 0 },
  );

  await di.inject(closeApplicationInjectionToken)();
  await rm(folder, { recursive: true });
});
