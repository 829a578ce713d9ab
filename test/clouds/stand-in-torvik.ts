import { randomInt } from "node:crypto";
import { once } from "node:events";
import { createServer, request as forward, type Server } from "node:https";
import type { AddressInfo } from "node:net";
import { json } from "node:stream/consumers";
import { generate } from "selfsigned";

const k8sApiPort = 6443;

const createCertificate = async (ip: string) => {
  const { private: key, cert } = await generate([{ name: "commonName", value: "torvik" }], {
    algorithm: "sha256",
    extensions: [{ name: "subjectAltName", altNames: [{ type: 7, ip }] }],
  });

  return { key, cert };
};

/**
 * A stand-in for a Torvik engine and its cluster, on an address of their own. Each has a certificate that nobody has
 * signed. How the true engine gives tokens is not known here.
 */
export const startStandInTorvik = async ({
  cluster = "https://127.0.0.1:1",
}: {
  /** What answers for the Kubernetes API. */
  readonly cluster?: string;
} = {}) => {
  const host = `127.${randomInt(1, 255)}.${randomInt(1, 255)}.${randomInt(1, 255)}`;
  const world = { password: "some-password" };
  const passwords: string[] = [];
  const tokens = new Set<string>();
  const servers: Server[] = [];

  const start = async (port: number, listener: Parameters<typeof createServer>[1]) => {
    const server = createServer(await createCertificate(host), listener);
    servers.push(server);
    await once(server.listen(port, host), "listening");

    return server;
  };

  const engine = await start(0, async (request, response) => {
    const { username, password } = (await json(request)) as Record<string, string>;
    passwords.push(password ?? "");

    if (password !== world.password) {
      response.writeHead(401).end();

      return;
    }

    const token = `torvik-${username}-${tokens.size}`;
    tokens.add(token);
    response.end(JSON.stringify({ token }));
  });

  await start(k8sApiPort, (request, response) => {
    const forwarded = forward(
      new URL(request.url ?? "/", cluster),
      { method: request.method, headers: request.headers, rejectUnauthorized: false },
      (answer) => {
        response.writeHead(answer.statusCode ?? 502, answer.headers);
        answer.pipe(response);
      },
    );
    forwarded.on("error", () => response.destroy());
    response.on("close", () => forwarded.destroy());
    request.pipe(forwarded);
  });

  return {
    host,
    world,
    /** All that it was sent. */
    passwords,
    clusterUrl: `https://${host}:${(engine.address() as AddressInfo).port}`,
    /** Whom a token stands for, as the cluster asks it. */
    identify: (token: string) =>
      tokens.has(token)
        ? {
            name: token.split("-")[1] ?? "",
            groups: ["system:masters", "system:authenticated"],
          }
        : undefined,
    /** Gives the engine another certificate. */
    changeCertificate: async () => {
      engine.setSecureContext(await createCertificate(host));
      engine.closeAllConnections();
    },
    stop: async () => {
      for (const server of servers) {
        server.close();
        server.closeAllConnections();
      }
    },
  };
};
