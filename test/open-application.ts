import { cp, mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay } from "./display.ts";
import { startApplication } from "./start-application.ts";

/**
 * The built application in its window, with a home of its own, as a user has it who keeps `kubeconfig` at
 * the usual place.
 */
export const openApplication = async ({
  kubeconfig,
  home: givenHome,
  environment = {},
  parameters = [],
}: {
  readonly kubeconfig?: string;
  /** A home that is there already, to start once more with what was kept in it. */
  readonly home?: string;
  readonly environment?: NodeJS.ProcessEnv;
  readonly parameters?: readonly string[];
} = {}) => {
  const home = givenHome ?? (await mkdtemp(join(tmpdir(), "ostrel-home-")));

  if (kubeconfig) {
    const target = join(home, ".kube", "config");
    await mkdir(dirname(target), { recursive: true });
    await cp(kubeconfig, target);
  }

  const display = await startDisplay();
  const application = startApplication(home, {
    environment: { ...display.environment, ...environment },
    parameters,
  });
  const page = await connectAsUser(join(home, "user-data"));

  return {
    home,
    display,
    application,
    page,
    /** Quits unless it has ended, and leaves the home when it was given. */
    close: async () => {
      if (application.exitCode === null && application.signalCode === null) {
        const ended = new Promise((resolve) => application.once("exit", resolve));
        application.kill();
        await ended;
      }

      await display.stop();

      if (!givenHome) {
        await rm(home, { recursive: true, force: true, maxRetries: 5 });
      }
    },
  };
};
