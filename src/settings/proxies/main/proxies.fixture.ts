import { once } from "node:events";
import { createServer, request as forward, type RequestListener } from "node:http";
import { createServer as createSecureServer } from "node:https";
import { type AddressInfo, connect, createServer as createTcpServer, type Server } from "node:net";
import type { Duplex } from "node:stream";
import { generate } from "selfsigned";

// These proxies take every host for this computer, so that requests for hosts that don't exist arrive.

type Certificate = { readonly key: string; readonly cert: string };

const listen = async (server: Server) => {
  await once(server.listen(0, "127.0.0.1"), "listening");

  return (server.address() as AddressInfo).port;
};

const join = (port: number, client: Duplex, greeting: string | Buffer) => {
  const host = connect(port, "127.0.0.1", () => {
    client.write(greeting);
    client.pipe(host).pipe(client);
  });
  host.on("error", () => client.destroy());
  client.on("error", () => host.destroy());
};

/**
 * Asks everybody for their name and password, and keeps what it was asked for. With a certificate it is
 * reached over a secure connection.
 */
export const startHttpProxy = async (credentials: string, certificate?: Certificate) => {
  const requests: string[] = [];
  const expected = `Basic ${Buffer.from(credentials).toString("base64")}`;
  const proxy = certificate ? createSecureServer(certificate) : createServer();

  proxy.on("request", (request, response) => {
    const { port, pathname } = new URL(request.url ?? "");
    requests.push(`${request.method} ${request.url}`);

    if (request.headers["proxy-authorization"] !== expected) {
      response.writeHead(407).end();
    } else {
      forward({ host: "127.0.0.1", port, path: pathname }, (answer) => {
        answer.pipe(response.writeHead(answer.statusCode ?? 0, answer.headers));
      }).end();
    }
  });
  proxy.on("connect", ({ url = "", headers }, client) => {
    requests.push(`CONNECT ${url}`);

    if (headers["proxy-authorization"] !== expected) {
      client.end("HTTP/1.1 407 Proxy Authentication Required\r\n\r\n");
    } else {
      join(Number(url.split(":")[1]), client, "HTTP/1.1 200 OK\r\n\r\n");
    }
  });

  return { port: await listen(proxy), requests };
};

/** Knows both versions of SOCKS, as far as they are given the name of a host. */
export const startSocksProxy = async () => {
  const requests: string[] = [];

  const proxy = createTcpServer(async (client) => {
    const read = async () => (await once(client, "data"))[0] as Buffer;
    const first = await read();

    if (first[0] === 4) {
      const [user, host] = first.subarray(8).toString().split("\0");
      requests.push(`4 ${user}@${host}`);
      join(first.readUInt16BE(2), client, Buffer.from([0, 90, 0, 0, 0, 0, 0, 0]));

      return;
    }

    client.write(Buffer.from([5, 2]));
    const login = await read();
    const end = 2 + Number(login[1]);
    client.write(Buffer.from([1, 0]));

    const asked = await read();
    requests.push(
      `5 ${login.subarray(2, end)}:${login.subarray(end + 1)}@${asked.subarray(5, -2)}`,
    );
    join(asked.readUInt16BE(asked.length - 2), client, Buffer.from([5, 0, 0, 1, 0, 0, 0, 0, 0, 0]));
  });

  return { port: await listen(proxy), requests };
};

export const startHttpServer = (listener: RequestListener) => listen(createServer(listener));

export const startHttpsServer = (listener: RequestListener, certificate: Certificate) =>
  listen(createSecureServer(certificate, listener));

/** A certificate for "service.test" and 0.0.0.0, signed by the authority when there is one. */
export const createCertificate = async (ca?: Certificate): Promise<Certificate> => {
  const names = [
    { type: 2, value: "service.test" },
    { type: 7, ip: "0.0.0.0" },
  ] as const;
  const { private: key, cert } = await generate([{ name: "commonName", value: "service.test" }], {
    algorithm: "sha256",
    extensions: [{ name: "subjectAltName", altNames: [...names] }],
    ...(ca && { ca }),
  });

  return { key, cert };
};

export const createAuthority = async (): Promise<Certificate> => {
  const { private: key, cert } = await generate(
    [{ name: "commonName", value: "An authority of the user's own" }],
    {
      algorithm: "sha256",
      extensions: [
        { name: "basicConstraints", cA: true, critical: true },
        { name: "keyUsage", keyCertSign: true, critical: true },
      ],
    },
  );

  return { key, cert };
};
