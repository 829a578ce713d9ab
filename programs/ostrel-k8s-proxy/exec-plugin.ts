import { spawn } from "node:child_process";
import { dirname, resolve, sep } from "node:path";
import { text } from "node:stream/consumers";
import { blankCredentials } from "#core/utilities/texts/blank-credentials.ts";
import type { Context, ExecPlugin } from "./kubeconfig.ts";
import { tell } from "./tell.ts";

/** The credentials that a program gave for the user. */
export type ExecCredential = {
  readonly token?: string;
  readonly clientCertificateData?: string;
  readonly clientKeyData?: string;
  readonly expirationTimestamp?: string;
};

/** A plugin that has just run has nothing newer to give. */
const shortestPause = 10_000;

/** Programs tell the reason of a failure last. */
const longestReason = 1_000;

const describeCluster = ({
  server,
  serverName,
  isUnverified,
  authorities,
  proxy,
  execConfig,
}: Context) => ({
  server,
  "tls-server-name": serverName,
  "insecure-skip-tls-verify": isUnverified,
  "certificate-authority-data": authorities && Buffer.from(authorities).toString("base64"),
  "proxy-url": proxy,
  config: execConfig,
});

const run = async (plugin: ExecPlugin, context: Context, kubeconfig: string) => {
  const { apiVersion, args, command, env, installHint, provideClusterInfo } = plugin;

  if (plugin.interactiveMode === "Always") {
    throw new Error(
      `"${command}" logs in only in a terminal, by questions to the user, and Ostrel can't show them`,
    );
  }

  const path = command.includes(sep) ? resolve(dirname(kubeconfig), command) : command;
  const cluster = provideClusterInfo ? describeCluster(context) : undefined;

  const child = spawn(path, args ?? [], {
    env: {
      ...process.env,
      ...Object.fromEntries((env ?? []).map(({ name, value }) => [name, value])),
      KUBERNETES_EXEC_INFO: JSON.stringify({
        apiVersion,
        kind: "ExecCredential",
        spec: { interactive: false, cluster },
      }),
    },
    stdio: ["ignore", "pipe", "pipe"],
    // A group of its own, with what it starts itself.
    detached: process.platform !== "win32",
  });
  const kill = () => {
    try {
      process.kill(process.platform === "win32" ? Number(child.pid) : -Number(child.pid));
    } catch {
      // It has ended just now, or never begun.
    }
  };
  // Nobody waits any more for what the user would still enter there.
  process.once("exit", kill);
  child.once("exit", () => process.off("exit", kill));

  let said = "";
  child.stderr.setEncoding("utf8").on("data", (chunk: string) => {
    said = (said + chunk).slice(-longestReason);
    // It may ask the user to log in somewhere, and wait for that.
    tell(chunk);
  });

  const ended = new Promise<void>((settle, reject) => {
    child.once("error", ({ message }) =>
      reject(new Error([`Could not run "${command}": ${message}`, installHint].join("\n").trim())),
    );
    child.once("close", (code, signal) =>
      code === 0
        ? settle()
        : reject(
            new Error(
              `"${command}" failed with ${signal ?? `exit code ${code}`}\n${blankCredentials(said)}`.trim(),
            ),
          ),
    );
  });
  const [output] = await Promise.all([text(child.stdout), ended]);

  return readCredential(output, command);
};

const readCredential = (output: string, command: string): ExecCredential => {
  let status: ExecCredential | undefined;

  try {
    status = JSON.parse(output).status;
  } catch {
    // What it wrote may hold the token, so the parser's error is not passed on.
  }

  if (!status?.token && !(status?.clientCertificateData && status.clientKeyData)) {
    throw new Error(`"${command}" gave no credential`);
  }

  return status;
};

const isExpired = ({ expirationTimestamp }: ExecCredential) =>
  expirationTimestamp !== undefined && Date.parse(expirationTimestamp) <= Date.now();

/** Runs a plugin when its credential is needed, and again once that has expired. */
export const createExecPlugin = (plugin: ExecPlugin, context: Context, kubeconfig: string) => {
  let credential: ExecCredential | undefined;
  let failure: Error | undefined;
  let running: Promise<ExecCredential> | undefined;
  let ranAt = Number.NEGATIVE_INFINITY;

  const renew = () => {
    running ??= run(plugin, context, kubeconfig)
      .then(
        (given) => {
          failure = undefined;
          credential = given;

          return given;
        },
        (error: Error) => {
          failure = error;
          throw error;
        },
      )
      .finally(() => {
        ranAt = Date.now();
        running = undefined;
      });

    return running;
  };

  const hasJustRun = () => Math.abs(Date.now() - ranAt) < shortestPause;

  return {
    get: async (): Promise<ExecCredential> => {
      if (failure && !running && hasJustRun()) {
        throw failure;
      }

      return credential && !isExpired(credential) ? credential : renew();
    },
    /** The cluster has refused what `get` gave. */
    renew: async (): Promise<void> => {
      if (running || !hasJustRun()) {
        await renew();
      }
    },
  };
};
