import { once } from "node:events";
import { mkdtemp, rm, writeFile } from "node:fs/promises";
import type { IncomingMessage } from "node:http";
import { createServer } from "node:https";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TLSSocket } from "node:tls";
import { stringify } from "yaml";
import { answer, createApi } from "./api.ts";
import { createAuthority } from "./certificates.ts";
import { createKinds } from "./kinds.ts";
import { createObjects, type SentObject } from "./objects.ts";
import { getRecording } from "./recording.ts";
import { Refusal } from "./refusal.ts";
import { createRights, type User } from "./rights.ts";
import { createStore } from "./store.ts";

const anonymous: User = { name: "system:anonymous", groups: ["system:unauthenticated"] };

/** A cluster in this process: a Kubernetes API without containers, kept in memory. */
export const startStandIn = async () => {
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
  const tokens = new Map<string, User>();

  const create = (collection: string, sent: SentObject) => {
    const resource = kinds.getAll().find((one) => one.collection === collection);

    return resource && objects.create(resource, sent.metadata?.namespace, sent);
  };

  for (const name of ["default", "kube-node-lease", "kube-public", "kube-system"]) {
    create("/namespaces", { metadata: { name } });
  }

  for (const [collection, recorded] of Object.entries(getRecording().objects)) {
    for (const object of recorded) {
      create(collection, object);
    }
  }

  store.onChange(({ collection }) => {
    if (collection === "apiextensions.k8s.io/customresourcedefinitions") {
      kinds.serve(store.list(collection));
    }
  });

  const api = createApi({ kinds, store, objects, rights, specialities: [] });

  const authenticate = ({ headers, socket }: IncomingMessage): User | undefined => {
    const [, token] = /^Bearer (.+)$/.exec(headers.authorization ?? "") ?? [];

    if (token) {
      return tokens.get(token);
    }

    const { authorized, getPeerCertificate } = socket as TLSSocket;

    if (!authorized) {
      return anonymous;
    }

    const { CN, O } = getPeerCertificate.call(socket).subject;

    return { name: String(CN), groups: [String(O), "system:authenticated"] };
  };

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
  await once(server.listen(0, "127.0.0.1"), "listening");
  const address = `https://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const encode = (text: string) => Buffer.from(text).toString("base64");
  const kubeconfig = join(folder, "kubeconfig");
  await writeFile(
    kubeconfig,
    stringify({
      apiVersion: "v1",
      kind: "Config",
      clusters: [
        {
          name: "stand-in",
          cluster: { server: address, "certificate-authority-data": encode(authority.cert) },
        },
      ],
      users: [
        {
          name: "admin",
          user: {
            "client-certificate-data": encode(administrator.cert),
            "client-key-data": encode(administrator.key),
          },
        },
      ],
      contexts: [{ name: "stand-in", context: { cluster: "stand-in", user: "admin" } }],
      "current-context": "stand-in",
    }),
    { mode: 0o600 },
  );

  return {
    kubeconfig,
    stop: async () => {
      server.closeAllConnections();
      server.close();
      await rm(folder, { recursive: true, force: true });
    },
  };
};
