import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { resolve } from "node:path";
import { computed, runInAction } from "mobx";
import { onTestFinished } from "vitest";
import { directoryForTemporaryFilesInjectionToken } from "#core/application-paths/contracts.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { createSessionCookie, startPageServer } from "#desktop/main/pages/page-server.ts";
import { createServerKey, makeCertificates } from "#desktop/main/pages/server-key.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterManagerRendererFeature,
  clusterStateFeature,
} from "#kube/clusters/connecting/page/feature.ts";
import {
  clusterConnectionStatusInjectionToken,
  clusterInjectionToken,
  clusterStateInjectionToken,
  clustersInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { substitute } from "#testing/overrides.ts";
import { ostrelK8sProxyBinaryChecksumInjectionToken } from "./main/contracts.ts";
import { clusterManagerMainFeature } from "./main/feature.ts";

/** The one cluster that the processes know. */
export const clusterId = "some-cluster";

/**
 * Relative to the working directory, like the resources folder below, so tests must run from the
 * folder that holds "resources".
 */
const program = `resources/${process.arch}/ostrel-k8s-proxy`;
export const kubectl = `resources/${process.arch}/kubectl`;

const startProxy = async (folder: string) => {
  const certificates = await makeCertificates(createServerKey());
  const server = await startPageServer({
    certificates,
    cookie: createSessionCookie(),
    folder,
    contentSecurityPolicy: "",
    requests: {},
    upgrades: {},
  });
  // Registered right after the start, so the server is closed even if the rest of the setup fails.
  onTestFinished(server.close);

  return { ...server, certificate: certificates.own.cert };
};

/** Main and a window that know one cluster, by a kubeconfig of one context. Main may know other kubeconfigs. */
export const startProcesses = async (
  folder: string,
  kubeConfigPath: string,
  others: readonly string[] = [],
) => {
  const known = { kubeConfigPath, contextName: readContextName(kubeConfigPath) };
  const proxy = await startProxy(folder);

  const { main, window } = await connectClusterProcesses({
    folder,
    main: [clusterManagerMainFeature],
    window: [clusterStateFeature, clusterManagerRendererFeature],
    // Called with the container of each process, so what stands outside the check for "main" holds
    // for the window too.
    prepare: (di) => {
      // The first kubeconfig gets the fixed id, and each further one its own path as id. All of
      // them carry the context name of the first, so the others need a context of that name to be
      // loadable.
      substitute(
        di,
        clustersInjectionToken,
        computed(() =>
          [kubeConfigPath, ...others].map(
            (path) =>
              [
                path === kubeConfigPath ? clusterId : path,
                { ...known, kubeConfigPath: path },
              ] as const,
          ),
        ),
      );
      // Gives the first cluster without regard to an id, so looking up one of the others by id
      // gives this one as well.
      substitute(
        di,
        clusterInjectionToken,
        computed(() => known),
      );

      if (di.id === "main") {
        const facts = di.inject(platformFactsInjectionToken);
        // Changes the injected object in place, so whoever already holds it sees these values too.
        Object.assign(facts, {
          architecture: process.arch,
          applicationVersion: "1.2.3",
          resourcesFolder: resolve("resources"),
        });
        Object.assign(di.inject(desktopInjectionToken), proxy);
        substitute(di, directoryForTemporaryFilesInjectionToken, Promise.resolve(folder));
        // The checksum is taken from the binary that lies there, so a freshly built one matches
        // without an edit. It is keyed by the platform and architecture of the machine that runs
        // the tests.
        substitute(
          di,
          ostrelK8sProxyBinaryChecksumInjectionToken.for(process.platform).for(process.arch),
          createHash("sha256").update(readFileSync(program)).digest("hex"),
        );
      }
    },
  });
  // Vitest runs these hooks in reverse order, so the cluster is deactivated while the page server
  // is still up.
  onTestFinished(() => window.inject(requestClusterDeactivationInjectionToken)(clusterId));

  return {
    main,
    window,
    connect: () => window.inject(connectClusterInjectionToken, clusterId),
    getState: () => window.inject(clusterStateInjectionToken, clusterId).get(),
    /** Asks without the checks that connecting begins with. */
    fetch: async (path: string, init?: RequestInit) => {
      // Main's own status is set by hand, as nothing else begins a connection here. A status other
      // than "disconnected" is left alone, so a second fetch does not set a connected cluster
      // back.
      const status = main.inject(clusterConnectionStatusInjectionToken, clusterId);

      if (status.get() === "disconnected") {
        runInAction(() => status.set("connecting"));
      }

      return main.inject(fetchFromClusterInjectionToken, clusterId)(path, init);
    },
  };
};

/**
 * Blocks until kubectl is done and throws if it fails, for instance when the file has no current
 * context. The output ends in a line break, which would otherwise become part of the name.
 */
const readContextName = (path: string) =>
  execFileSync(kubectl, ["--kubeconfig", path, "config", "current-context"], {
    encoding: "utf8",
  }).trim();
