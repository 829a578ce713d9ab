import type { Logger } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { setTimeoutFor } from "#core/utilities/events/abort.ts";
import { getLoopbackAddresses } from "#core/utilities/main/loopback-addresses.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import type {
  PortRequest,
  ProgramOutput,
  RunningProgram,
} from "#storage/child-processes/contracts.ts";
import type { PortForwardTarget } from "../contracts.ts";
import { explainFailure, isGone } from "./explain-failure.ts";

/** In milliseconds, for each of the two steps of a start. */
const longestStep = 15_000;
const pauseBeforeRestart = 3_000;
/** By then kubectl has found that nobody listens in the pod: it ends at the first connection that fails. */
const trial = 300;
/** Kubectl itself notices only at the next connection that a pod has gone. */
const pauseBetweenLooks = 10_000;

/** Kubectl announces each address once it has it, in this order. The last one tells that all are there. */
const announcements = {
  "127.0.0.1": /^Forwarding from (?<address>127\.0\.0\.1:\d+) ->/m,
  "::1": /^Forwarding from (?<address>\[::1\]:\d+) ->/m,
};

export type PortForwardOfCluster = PortForwardTarget & {
  readonly clusterId: string;
  /** 0 for any free one. */
  readonly forwardPort: number;
  readonly deployment?: string | undefined;
};

type Dependencies = {
  readonly logger: Logger;
  readonly spawnKubectl: (args: readonly string[]) => Promise<RunningProgram>;
  readonly getPortFromStream: (request: {
    readonly stream: ProgramOutput;
    readonly lineRegex: RegExp;
    readonly signal: AbortSignal;
  }) => Promise<Result<number, Error>>;
  readonly waitUntilPortIsUsed: (request: PortRequest) => Promise<Result<undefined, Error>>;
  readonly delay: (milliseconds: number) => Promise<unknown>;
  /** Gives the name of the deployment that replaces the pod once it has gone. */
  readonly findDeployment: (target: PortForwardOfCluster) => Promise<string | undefined>;
  readonly isPodGone: (target: PortForwardOfCluster) => Promise<boolean>;
  /** Called when what was forwarded is gone for good. */
  readonly onGone: (reason: string) => void;
  /** Waits from when the user disconnects the cluster until he connects it again. */
  readonly untilClusterIsWanted: () => Promise<unknown>;
  readonly setControlledTimeout: SetTimer;
};

/** One port, which kubectl forwards. Once that has worked, it goes on until it is stopped. */
export class PortForward {
  readonly #dependencies: Dependencies;
  readonly #target: PortForwardOfCluster;
  readonly #pathToKubeConfig: string;
  /** What kubectl is to forward to: "pod/web-5b7c9-x2x4z" */
  #resource: string;
  #process: RunningProgram | undefined;
  #isStopped = false;
  #hasBeenActive = false;
  #isRestarting = false;
  /** The port on this computer. */
  forwardPort: number;
  /** What replaces the pod once it has gone. */
  deployment: string | undefined;

  constructor(dependencies: Dependencies, pathToKubeConfig: string, target: PortForwardOfCluster) {
    this.#dependencies = dependencies;
    this.#target = target;
    this.#pathToKubeConfig = pathToKubeConfig;
    this.#resource = `${target.kind}/${target.name}`;
    this.forwardPort = target.forwardPort;
    this.deployment = target.deployment;
  }

  /** Gives an error for the user when the port does not answer. */
  async start(): Promise<Result<undefined, string>> {
    const { logger, delay, findDeployment, spawnKubectl } = this.#dependencies;
    const { namespace, port } = this.#target;
    logger.info("Starting port forward", this.#description);

    const kubectl = await spawnKubectl([
      "--kubeconfig",
      this.#pathToKubeConfig,
      "port-forward",
      // Of "localhost", kubectl would be content with one address: the other may be that of another program.
      `--address=${getLoopbackAddresses().join()}`,
      "--pod-running-timeout=10s",
      "-n",
      namespace,
      this.#resource,
      `${this.forwardPort}:${port}`,
    ]);
    this.#process = kubectl;

    if (this.#isStopped) {
      kubectl.kill();
    }

    const output = this.#follow(kubectl);
    const forwardPort = await this.#findPort(kubectl);

    if (forwardPort.isOk && !this.#hasBeenActive) {
      await delay(trial);
    }

    if (!forwardPort.isOk || output.hasEnded) {
      const successor = this.deployment && `deployment/${this.deployment}`;

      if (successor && successor !== this.#resource && isGone(output.errors)) {
        this.#resource = successor;

        // One that has been active tries again by itself.
        if (!this.#hasBeenActive && !this.#isStopped) {
          return this.start();
        }
      } else if (this.#hasBeenActive && !this.#isStopped && isGone(output.errors)) {
        this.stop();
        this.#dependencies.onGone(this.#explain(output.errors));
      }

      return result.error(this.#explain(output.errors));
    }

    this.forwardPort = forwardPort.value;
    this.#hasBeenActive = true;
    this.deployment ??= await findDeployment(this.#target);
    this.#endWithPod(kubectl, output);

    return result.ok();
  }

  stop(): void {
    this.#dependencies.logger.info("Stopping port forward", this.#description);
    this.#isStopped = true;
    this.#process?.kill();
  }

  #explain(errors: string) {
    return explainFailure(errors, { ...this.#target, forwardPort: this.forwardPort });
  }

  get #description() {
    return { ...this.#target, forwardPort: this.forwardPort };
  }

  #follow(kubectl: RunningProgram) {
    const { logger } = this.#dependencies;
    const output = { errors: "", hasEnded: false };

    kubectl.stderr?.on("data", (chunk) => {
      const text = new TextDecoder().decode(chunk);
      output.errors += text;
      logger.debug(
        `[PORT-FORWARD-ROUTE]: kubectl port-forward process stderr: ${text}`,
        this.#description,
      );
    });
    kubectl.on("error", (error) => {
      output.errors += error.message;
      logger.error("[PORT-FORWARD-ROUTE]: kubectl could not be run", error, this.#description);
    });
    kubectl.on("close", () => {
      output.hasEnded = true;
      this.#restart();
    });

    return output;
  }

  /** The next start finds what replaces the pod, or tells that nothing does. */
  #endWithPod(kubectl: RunningProgram, output: { readonly hasEnded: boolean }) {
    const { isPodGone, setControlledTimeout } = this.#dependencies;

    if (this.#resource !== `pod/${this.#target.name}`) {
      return;
    }

    setControlledTimeout(async () => {
      if (output.hasEnded || this.#isStopped) {
        return;
      }

      if (await isPodGone(this.#target)) {
        kubectl.kill();
      } else {
        this.#endWithPod(kubectl, output);
      }
    }, pauseBetweenLooks);
  }

  #restart() {
    const { logger, setControlledTimeout, untilClusterIsWanted } = this.#dependencies;

    if (this.#isStopped || this.#isRestarting || !this.#hasBeenActive) {
      return;
    }

    logger.warn("Trying to reconnect port forward in 3 seconds", this.#description);
    this.#isRestarting = true;
    setControlledTimeout(async () => {
      await untilClusterIsWanted();
      this.#isRestarting = false;

      if (!this.#isStopped) {
        this.start().catch((error) => {
          logger.error("Failed to reconnect port forward", error, this.#description);
          this.#restart();
        });
      }
    }, pauseBeforeRestart);
  }

  /** Gives the port once it takes connections. */
  async #findPort(kubectl: RunningProgram): Promise<Result<number, Error>> {
    const { getPortFromStream, logger, setControlledTimeout, waitUntilPortIsUsed } =
      this.#dependencies;
    const getSignal = () =>
      setTimeoutFor({ setControlledTimeout })(new AbortController(), longestStep).signal;

    const readingTime = getSignal();
    const announced = await getPortFromStream({
      stream: kubectl.stdout as ProgramOutput,
      lineRegex: announcements[getLoopbackAddresses().at(-1) ?? "127.0.0.1"],
      signal: readingTime,
    });

    if (!announced.isOk) {
      logger.warn(
        readingTime.aborted
          ? "Timed out while trying to get port from the port forward process"
          : "Failed to get port from the port forward process",
        this.#description,
      );

      return announced;
    }

    const probingTime = getSignal();
    const used = await waitUntilPortIsUsed({
      port: announced.value,
      intervalMs: 500,
      signal: probingTime,
    });

    if (!used.isOk) {
      logger.warn(
        probingTime.aborted
          ? "Timed out while trying to wait for port to be used"
          : "Failed to wait for port to be used from the port forward process",
        { ...this.#description, internalPort: announced.value },
      );

      return used;
    }

    return announced;
  }
}
