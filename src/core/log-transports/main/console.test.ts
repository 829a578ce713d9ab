/*
 * Runs the console transport in a process of its own, since broken output pipes could end the test
 * runner itself. The parent closes its ends of the pipes, then lets the child log and waits for
 * its exit code.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { join } from "node:path";
import { expect, it } from "vitest";

it("lets the process live when nobody reads what it logs", async () => {
  // The child logs twice, 20 ms apart: a failed write is reported later, as an event.
  const script = `
    import { createContainer } from "#core/container/container.ts";
    import { consoleLoggerTransportInjectable, logLevelInjectable } from ${JSON.stringify(join(import.meta.dirname, "console.ts"))};

    const di = createContainer("main");
    di.permitSideEffects();
    di.register(consoleLoggerTransportInjectable, logLevelInjectable);
    di.override(logLevelInjectable, () => "info");
    const { log } = di.inject(consoleLoggerTransportInjectable);

    process.stdin.once("end", () => {
      const tell = () => {
        log({ level: "info", message: "a", data: [], time: 0 });
        console.error("b");
      };

      tell();
      setTimeout(tell, 20);
      setTimeout(() => process.exit(7), 60);
    }).resume();`;

  const program = spawn(process.execPath, ["--input-type=module", "-e", script]);
  program.stdout.destroy();
  program.stderr.destroy();
  // The end of stdin is the child's signal to log, so it comes after both pipes are destroyed.
  program.stdin.end();

  // 7 comes from the script's last timer. An unhandled stream error would end the child earlier,
  // with another code.
  expect(await once(program, "exit")).toEqual([7, null]);
});
