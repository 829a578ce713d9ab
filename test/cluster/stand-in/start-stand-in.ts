/*
 * Starts an HTTPS server on the local machine that answers as a Kubernetes API, and returns a
 * kubeconfig for it together with a way to stop it. The store comes first, then what listens to
 * it, then the recorded objects, so that the listeners hear of those too. Each request is given a
 * user before it reaches the API. The server must listen before the kubeconfig can be written,
 * since its port isn't known earlier.
 */
import { randomUUID } from "node:crypto";
import { once } from "node:events";
import { mkdtemp, rm } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { createServer } from "node:https";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TLSSocket } from "node:tls";
import { writeKubeconfig } from "../kubeconfigs.ts";
import { createApi } from "./api.ts";
import { answer } from "./call.ts";
import { createAuthority } from "./certificates.ts";
import { createKinds, type Resource } from "./kinds.ts";
import { startLife } from "./life/start-life.ts";
import { createObjects } from "./objects.ts";
import { type PopulationSize, populate } from "./population.ts";
import { getRecording } from "./recording.ts";
import { Refusal } from "./refusal.ts";
import { createRights, type User } from "./rights.ts";
import { createEvictions } from "./specialities/evictions.ts";
import { createLogs } from "./specialities/logs.ts";
import { createMetrics } from "./specialities/metrics.ts";
import { createReviews } from "./specialities/reviews.ts";
import { createScales } from "./specialities/scales.ts";
import { createStore } from "./store.ts";

const anonymous: User = { name: "system:anonymous", groups: ["system:unauthenticated"] };

/**
 * A cluster in this process: a Kubernetes API without containers, kept in memory. It is empty, or has a
 * population that looks like that of a cluster people work with.
 */
export const startStandIn = async ({
  name = "stand-in",
  population,
  identify = () => undefined,
}: {
  readonly name?: string;
  readonly population?: PopulationSize;
  /** Says who shows a token that isn't the cluster's own, as a cloud does. */
  readonly identify?: (token: string) => User | undefined;
} = {}) => {
  const authority = await createAuthority();
  const [certificate, administrator, folder] = await Promise.all([
    authority.signServer(),
    authority.signUser("admin", "system:masters"),
    mkdtemp(join(tmpdir(), "stand-in-cluster-")),
  ]);
  const store = createStore();
  const kinds = createKinds();
  const objects = createObjects(store);
  const rights = createRights(store);
  // Filled by the token handler and read at each request. It lives as long as the process keeps
  // this cluster.
  const tokens = new Map<string, User>();

  // The store has already made the change when it tells of it, so the list holds a new definition
  // and lacks a deleted one. The whole group is served anew each time. This has to be registered
  // before the first write, as earlier changes aren't told again.
  store.onChange(({ collection, object }) => {
    if (collection === "apiextensions.k8s.io/customresourcedefinitions") {
      const { group } = object.spec;
      kinds.serve(
        group,
        store.list(collection).filter(({ spec }) => spec.group === group),
      );
    }
  });
  const endLife = startLife(store, kinds, objects, authority.cert);

  for (const [collection, recorded] of Object.entries(getRecording().objects)) {
    const resource = kinds.findByCollection(collection);

    // Recorded objects of a collection without a kind are skipped. Recorded metadata wins over the
    // created one, except for the resource version, which the store sets itself.
    for (const { metadata, ...content } of resource ? recorded : []) {
      store.write(collection, {
        metadata: { ...objects.createMetadata(resource as Resource), ...metadata },
        ...content,
      });
    }
  }

  const issueToken = (user: User) => {
    const token = randomUUID();
    tokens.set(token, user);

    return token;
  };

  // One handler serves both collections and tells them apart by the resource of the call.
  const answerMetrics = createMetrics(store);
  const api = createApi({
    kinds,
    store,
    objects,
    rights,
    specialities: {
      ...createReviews(rights, issueToken),
      "metrics.k8s.io/nodes": answerMetrics,
      "metrics.k8s.io/pods": answerMetrics,
      "/pods/eviction": createEvictions(store, objects),
      "/pods/log": createLogs(store),
      "*/scale": createScales(objects),
    },
  });

  const authenticate = ({ headers, socket }: IncomingMessage): User | undefined => {
    const [, token] = /^Bearer (.+)$/.exec(headers.authorization ?? "") ?? [];

    // A token decides alone: if nobody knows it, the answer is 401, even where a valid certificate
    // was shown. Only requests without a token fall back to the certificate, and then to the
    // anonymous user.
    if (token) {
      return tokens.get(token) ?? identify(token);
    }

    const { authorized, getPeerCertificate } = socket as TLSSocket;

    if (!authorized) {
      return anonymous;
    }

    // Taken off the socket above, the method has lost its `this` and needs it back. The common
    // name becomes the user and the organization the group, which makes the administrator's
    // certificate one of system:masters.
    const { CN, O } = getPeerCertificate.call(socket).subject;

    return { name: String(CN), groups: [String(O), "system:authenticated"] };
  };

  // Certificates are asked for but not demanded, or clients with a token or with nothing could not
  // connect at all. What a missing or foreign certificate means is decided in authenticate.
  const server = createServer(
    { ...certificate, ca: authority.cert, requestCert: true, rejectUnauthorized: false },
    (request, response) => {
      const user = authenticate(request);

      if (user) {
        api(user, request, response);
      } else {
        answer(response, 401, new Refusal(401, "Unauthorized", "Unauthorized").status);
      }
    },
  );
  server.keepAliveTimeout = 180_000;
  // Port 0 lets the system choose a free one, so several clusters can run side by side.
  await once(server.listen(0, "127.0.0.1"), "listening");
  const address = `https://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const kubeconfig = join(folder, "kubeconfig");
  await writeKubeconfig(kubeconfig, { name, server: address, ca: authority.cert }, administrator);

  if (population) {
    await populate(store, kinds, objects, population);
  }

  return {
    kubeconfig,
    // Watches and followed logs hold their connections open, so these are cut instead of waited
    // for.
    stop: async () => {
      endLife();
      server.closeAllConnections();
      server.close();
      await rm(folder, { recursive: true, force: true });
    },
  };
};
