/*
 * Serves the packed packages to npm by TLS on a loopback port. At start a loop calls serve, which
 * opens the server, and repeats this while the port is taken; the shared obstacle function goes
 * through the same serve and may thus open the server too. The port must be bound before the file
 * of authorities is written, because every Ostrel with this port uses the same file. A port of 0
 * turns both ways off.
 */
import { once } from "node:events";
import { readFile } from "node:fs/promises";
import { createServer as createHttpServer } from "node:http";
import { createServer as createHttpsServer } from "node:https";
import { createServer, type Server } from "node:net";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { connect } from "node:tls";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  buildSettingInjectionToken,
  ostrelResourcesDirInjectable,
} from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { createServerKey, makeCertificate } from "#desktop/main/pages/server-key.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";
import {
  findObstacleToPackagesInjectable,
  npmSettingsForPackagesInjectionToken,
  packedPackagesFolder,
} from "../contracts.ts";
import { pathOfAuthoritiesInjectable, readAuthoritiesOfNpmInjectable } from "./authorities.ts";
import { createRegistryListener } from "./registry.ts";

const host = "127.0.0.1";
const timeBetweenAttempts = 10_000;
const timeToAnswer = 5_000;

/** The first byte of a connection by TLS. */
const startOfEncryption = 22;

/** The port that packages are served at. Without one nothing is served. */
export const portOfExtensionPackagesInjectable = make("port-of-extension-packages", (di) =>
  Number(di.inject(buildSettingInjectionToken, "OSTREL_EXTENSION_PACKAGES_PORT")),
);

/** Takes the port, and then tells npm whom to trust there. */
export const openPackageServerInjectable = make("open-package-server", (di) => {
  const port = di.inject(portOfExtensionPackagesInjectable);
  const logWarning = di.inject(logWarningInjectionToken);
  const answer = createRegistryListener(
    join(di.inject(ostrelResourcesDirInjectable), packedPackagesFolder),
    `https://${host}:${port}`,
    (error) => logWarning("[EXTENSION-PACKAGES]: a package could not be read", error),
  );

  // Extensions of older versions of Ostrel ask without encryption. npm shows this to who builds them.
  const settings = Object.entries(di.inject(npmSettingsForPackagesInjectionToken));
  // A setting such as ["cafile", "/a.pem"] becomes `cafile=/a.pem`, the form of a line in
  // `.npmrc`.
  const lines = settings.map((setting) => setting.join("="));
  const error = `Ostrel serves these packages by https. Put this into .npmrc: ${lines.join(" and ")}`;
  const refusing = createHttpServer((_, response) => {
    response.writeHead(403, { "content-type": "application/json" }).end(JSON.stringify({ error }));
  });

  return async (): Promise<Server> => {
    // Its key is on no disk, and gone with this run.
    const certificate = await makeCertificate(createServerKey(), "packages.ostrel.localhost");
    const answering = createHttpsServer(certificate, answer);
    // Neither HTTP server listens by itself: this one looks at the first byte and hands the socket
    // on. A TLS handshake starts with 22 and goes to the registry, while the "G" of a plain GET is
    // 71 and gets the 403. The bytes read are put back, and the socket rests until the next tick,
    // so that the chosen server sees the request from its beginning.
    const server = createServer((socket) => {
      socket.on("error", () => socket.destroy());
      socket.once("data", (start) => {
        socket.pause();
        socket.unshift(start);
        (start[0] === startOfEncryption ? answering : refusing).emit("connection", socket);
        process.nextTick(() => socket.resume());
      });
    });
    // A taken port emits "error", which makes once reject with the code EADDRINUSE that tryToServe
    // looks for. It also keeps an Ostrel without the port from replacing the certificate of the
    // one that has it.
    await once(server.listen(port, host), "listening");

    try {
      const authorities = new Set([
        certificate.cert.trim(),
        ...(await di.inject(readAuthoritiesOfNpmInjectable)()).map((each) => each.trim()),
      ]);
      unwrapResult(
        await di.inject(writeFileAtomicallyInjectionToken)(
          di.inject(pathOfAuthoritiesInjectable),
          `${[...authorities].join("\n")}\n`,
        ),
      );
    } catch (error) {
      // Otherwise the port would stay bound with a certificate that npm doesn't know, and the next
      // attempt would find it taken.
      server.close();
      throw error;
    }

    return server;
  };
});

/** Whether whoever has the port is another Ostrel of this user, as npm would find out. */
export const isServedByOwnOstrelInjectable = make(
  "is-served-by-own-ostrel",
  (di) => async (): Promise<boolean> => {
    // A missing file, a refused connection and a certificate that the file doesn't vouch for all
    // end in false.
    try {
      const socket = connect({
        host,
        port: di.inject(portOfExtensionPackagesInjectable),
        ca: await readFile(di.inject(pathOfAuthoritiesInjectable)),
      });

      try {
        // The time limit is for a program that accepts the connection but never answers the
        // handshake.
        await once(socket, "secureConnect", { signal: AbortSignal.timeout(timeToAnswer) });

        return true;
      } finally {
        socket.destroy();
      }
    } catch {
      return false;
    }
  },
);

export const packageServerInjectable = make("package-server", (di) => {
  const port = di.inject(portOfExtensionPackagesInjectable);
  let server: Server | undefined;
  let attempt: Promise<string | undefined> | undefined;

  const tryToServe = async () => {
    try {
      // Assigned only on success: a failed attempt leaves it undefined, and the next call starts
      // afresh.
      server ??= await di.inject(openPackageServerInjectable)();
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== "EADDRINUSE") {
        return `Ostrel can't serve npm what extensions are built with: ${formatUnknownError(error)}`;
      }

      // No obstacle is reported here although this process has no server: npm is served by the
      // other Ostrel.
      return (await di.inject(isServedByOwnOstrelInjectable)())
        ? undefined
        : `Another program or user of this computer has port ${port}, where npm gets what extensions are built with. Ostrel takes the port as soon as it is free.`;
    }

    return undefined;
  };

  return {
    isOpen: () => server !== undefined,
    /** Gives the reason why npm can't get the packages from an Ostrel of this user. */
    serve: (): Promise<string | undefined> => {
      // Calls that overlap share one attempt, as a second listen in the same process would fail on
      // the port that the first has just taken.
      attempt ??= tryToServe().finally(() => {
        attempt = undefined;
      });

      return attempt;
    },
    close: () => void server?.close(),
  };
});

export const findObstacleToPackages = implement(
  findObstacleToPackagesInjectable,
  (di) => async () =>
    di.inject(portOfExtensionPackagesInjectable)
      ? di.inject(packageServerInjectable).serve()
      : undefined,
);

/** Tries until the port is free: another Ostrel of this user may serve the same already, or somebody else has it. */
export const servingOfExtensionPackages = getTemporalStartableStoppable({
  id: "serving-of-extension-packages",
  getStartAndGetStopper: (di) => () => {
    const { isOpen, serve, close } = di.inject(packageServerInjectable);
    const ending = new AbortController();

    // Just the first obstacle is logged; a lasting one would otherwise add a warning every ten
    // seconds.
    const keepTrying = async () => {
      const obstacle = await serve();

      if (obstacle !== undefined) {
        di.inject(logWarningInjectionToken)(`[EXTENSION-PACKAGES]: ${obstacle}`);
      }

      // The loop asks for an open server, not for an obstacle, so it also takes over once another
      // Ostrel of the user quits.
      while (!isOpen()) {
        await setTimeout(timeBetweenAttempts, undefined, { signal: ending.signal });
        await serve();
      }
    };

    if (di.inject(portOfExtensionPackagesInjectable)) {
      // Not awaited, so starting doesn't wait for the port. The catch takes the rejection with
      // which the abort ends the pause between attempts.
      keepTrying().catch(() => {});
    }

    return () => {
      ending.abort();
      close();
    };
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
