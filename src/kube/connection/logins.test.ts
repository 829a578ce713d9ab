/*
 * Checks how logins are found, renewed and kept, with local servers playing the cluster, the
 * identity provider and the proxy. Each test writes its kubeconfig twice, starts the processes
 * with both copies, and sends a request that needs the login. What the servers record and what the
 * files hold afterwards tells how often a token was spent and where the new one went.
 */
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { writeFile } from "node:fs/promises";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { type AddressInfo, createServer as createTcpServer } from "node:net";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { parse, stringify } from "yaml";
import {
  clusterConnectionStatusInjectionToken,
  requestClusterDeactivationInjectionToken,
} from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { clusterId, startProcesses } from "./processes.fixture.ts";

let folder: string;

beforeEach(async () => {
  folder = await createTemporaryFolder();
});

const startServer = async (
  answer: (request: IncomingMessage, response: ServerResponse) => unknown,
) => {
  const server = createServer(answer);
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => {
    server.close();
    server.closeAllConnections();
  });

  return { server, address: `http://127.0.0.1:${(server.address() as AddressInfo).port}` };
};

/**
 * Writes the same entries to two files, since a renewed login has to reach each of them. The third
 * path leads nowhere and must not get in the way.
 */
const start = async (cluster: object, user: object) => {
  const path = join(folder, "config");
  const copy = join(folder, "copy");

  for (const each of [path, copy]) {
    await writeFile(
      each,
      stringify({
        apiVersion: "v1",
        kind: "Config",
        clusters: [{ name: "one", cluster }],
        users: [{ name: "me", user }],
        contexts: [{ name: "one", context: { cluster: "one", user: "me" } }],
        "current-context": "one",
      }),
    );
  }

  return startProcesses(folder, path, [copy, join(folder, "missing")]);
};

const ask = async (cluster: object, user: object) => {
  const { fetch } = await start(cluster, user);
  const answer = await fetch("/version");

  return { status: answer.status, body: await answer.json() };
};

/**
 * Builds a token in three parts, of which only the claims matter here. The expiry is in seconds
 * while Date.now gives milliseconds; -10 makes a token that ended ten seconds ago.
 */
const getToken = (expiresIn: number, sub = "me") => {
  const claims = { sub, exp: Date.now() / 1_000 + expiresIn };

  return `e30.${Buffer.from(JSON.stringify(claims)).toString("base64url")}.signature`;
};

it("sends the names of users in the letters that they have", async () => {
  const { address } = await startServer(({ headers }, response) =>
    response.end(JSON.stringify(headers)),
  );
  const { body } = await ask({ server: address }, { as: "Jürgen Żak" });

  // Node reads each byte of a header as one character, so the bytes are restored first and then
  // read as UTF-8. The letter ü, for example, arrives as two characters.
  expect(Buffer.from(body["impersonate-user"], "latin1").toString()).toBe("Jürgen Żak");
});

it("renews a login by OpenID Connect that has expired, and keeps the new one wherever it stands", async () => {
  const renewed = getToken(3_600);
  const { address } = await startServer(async (request, response) => {
    // The address is used inside its own declaration, which works because no request can come
    // before the server has started.
    const answers: Readonly<Record<string, object>> = {
      "/idp/.well-known/openid-configuration": { token_endpoint: `${address}/token` },
      "/token": { id_token: renewed, refresh_token: "second" },
    };
    const form = await text(request);
    // Any other path plays the cluster and sends back the login that it got, which lets the test
    // see the token in use.
    const answer = answers[request.url ?? ""] ?? { login: request.headers.authorization };
    response
      .writeHead(request.url === "/token" && !form.includes("refresh_token=first") ? 400 : 200)
      .end(JSON.stringify(answer));
  });
  const config = {
    "idp-issuer-url": `${address}/idp`,
    "client-id": "kubernetes",
    "id-token": getToken(-10),
    "refresh-token": "first",
  };
  const { body } = await ask({ server: address }, { "auth-provider": { name: "oidc", config } });

  // The request itself already carries the new token, so the renewal happened before it was sent.
  expect(body.login).toBe(`Bearer ${renewed}`);

  for (const name of ["config", "copy"]) {
    const { users } = parse(readFileSync(join(folder, name), "utf8"));
    expect(users[0].user["auth-provider"].config).toEqual({
      ...config,
      "id-token": renewed,
      "refresh-token": "second",
    });
  }
});

it("renews a login once for all of its clusters, and takes what kubectl has renewed", async () => {
  // The number of the one refresh token that the provider accepts. Each renewal raises it, so a
  // token can be spent only once.
  let current = 0;
  const { address } = await startServer(async (request, response) => {
    const answers: Readonly<Record<string, object>> = {
      "/idp/.well-known/openid-configuration": { token_endpoint: `${address}/token` },
    };

    if (request.url !== "/token") {
      response.end(JSON.stringify(answers[request.url ?? ""] ?? {}));
    } else if ((await text(request)).includes(`refresh_token=${current}&`)) {
      current += 1;
      // The new token lasts eleven seconds. After the pause of 1.1 seconds below, 9.9 are left,
      // and the test counts on it being renewed by then, before it really ends.
      response.end(JSON.stringify({ id_token: getToken(11), refresh_token: String(current) }));
    } else {
      response.writeHead(400).end("{}");
    }
  });
  const config = {
    "idp-issuer-url": `${address}/idp`,
    "client-id": "kubernetes",
    "id-token": getToken(-10),
    "refresh-token": "0",
  };
  const { main } = await start({ server: address }, { "auth-provider": { name: "oidc", config } });
  const clusterIds = ["one", "two", "three"];

  // These clusters were never connected by a window, and requests to disconnected ones are
  // refused, so their status is set by hand.
  for (const id of clusterIds) {
    runInAction(() => main.inject(clusterConnectionStatusInjectionToken, id).set("connecting"));
    onTestFinished(() => main.inject(requestClusterDeactivationInjectionToken)(id));
  }

  const askAll = async () => {
    const answers = clusterIds.map((id) =>
      main.inject(fetchFromClusterInjectionToken, id)("/version"),
    );

    return (await Promise.all(answers)).map(({ status }) => status);
  };

  expect(await askAll()).toEqual([200, 200, 200]);
  // Three requests at once found the same expired login, and one renewal served them all.
  expect(current).toBe(1);

  // Kubectl has spent the token, and keeps the new one a moment later.
  await setTimeout(1_100);
  // The provider now accepts only token 2, while the files still hold 1.
  current = 2;
  // Not awaited yet: the requests begin with the spent token, and the file changes 100
  // milliseconds later, while they are under way.
  const answers = askAll();
  await setTimeout(100);
  const path = join(folder, "config");
  // Replaces the rest of the line after the key. The quotes keep the value a text, as YAML would
  // read a bare 2 as a number.
  const kept = readFileSync(path, "utf8").replace(/(refresh-token: ).*/, '$1"2"');
  await writeFile(path, kept);
  expect(await answers).toEqual([200, 200, 200]);
  // Token 2 from the file was spent exactly once for all three clusters, which makes it 3.
  expect(current).toBe(3);
});

// The entry's own login ended an hour ago. A valid one of the same user is taken without asking
// the provider, one that ended a minute ago still gives its newer refresh token, and one of
// another user is left alone.
it.each([
  { taken: "the login", token: getToken(3_600), sent: [] },
  { taken: "also one that has expired", token: getToken(-60), sent: ["second"] },
  { taken: "none of somebody else", token: getToken(3_600, "other"), sent: ["first"] },
])("takes $taken that kubectl has renewed in another entry", async (each) => {
  const sent: (string | null)[] = [];
  const { address } = await startServer(async (request, response) => {
    if (request.url === "/token") {
      sent.push(new URLSearchParams(await text(request)).get("refresh_token"));
    }

    // One answer serves each path: the provider's configuration, the renewal and the cluster all
    // find in it what they need.
    response.end(JSON.stringify({ token_endpoint: `${address}/token`, id_token: getToken(3_600) }));
  });
  const config = {
    "idp-issuer-url": address,
    "client-id": "kubernetes",
    "id-token": getToken(-3_600),
    "refresh-token": "first",
  };
  const { fetch } = await start({ server: address }, { "auth-provider": { name: "oidc", config } });
  const path = join(folder, "config");
  const { users, ...others } = parse(readFileSync(path, "utf8"));
  const renewed = { ...config, "id-token": each.token, "refresh-token": "second" };
  users.push({ name: "again", user: { "auth-provider": { name: "oidc", config: renewed } } });
  // The second entry appears after the processes have started, so the file has to be read again
  // when the login is needed.
  await writeFile(path, stringify({ ...others, users }));

  expect((await fetch("/version")).status).toBe(200);
  expect(sent).toEqual(each.sent);
});

it("sends a refresh token no more that has ended, and goes on with the next login", async () => {
  const sent: (string | null)[] = [];
  const { address } = await startServer(async (request, response) => {
    if (request.url !== "/token") {
      response.end(JSON.stringify({ token_endpoint: `${address}/token` }));

      return;
    }

    const refreshToken = new URLSearchParams(await text(request)).get("refresh_token");
    sent.push(refreshToken);
    // Only the token "new" is accepted. The error for others is the one by which OAuth tells that
    // a refresh token is no longer valid.
    const answer =
      refreshToken === "new" ? { id_token: getToken(3_600) } : { error: "invalid_grant" };
    response.writeHead(refreshToken === "new" ? 200 : 400).end(JSON.stringify(answer));
  });
  const config = {
    "idp-issuer-url": address,
    "client-id": "kubernetes",
    "id-token": getToken(-10),
    "refresh-token": "old",
  };
  const { fetch } = await start({ server: address }, { "auth-provider": { name: "oidc", config } });

  expect((await fetch("/version")).status).toBe(401);
  expect((await fetch("/version")).status).toBe(401);
  // Both requests failed, but the provider was asked once: a token that it has refused is
  // remembered.
  expect(sent).toEqual(["old"]);

  const path = join(folder, "config");
  // A different refresh token in the file counts as another login, so the earlier refusal no
  // longer holds it back.
  await writeFile(
    path,
    readFileSync(path, "utf8").replace("refresh-token: old", "refresh-token: new"),
  );
  expect((await fetch("/version")).status).toBe(200);
  expect(sent).toEqual(["old", "new"]);
});

const apiVersion = "client.authentication.k8s.io/v1";

it("gives a plugin what its cluster has for it", async () => {
  const { address } = await startServer((_, response) => response.end("{}"));
  // The shell writes the variable to a file unchanged and then prints a credential, without which
  // the request would fail for want of a login.
  const command = `printf %s "$KUBERNETES_EXEC_INFO" > ${folder}/info; echo '{"status":{"token":"a"}}'`;
  await ask(
    {
      server: address,
      extensions: [{ name: "client.authentication.k8s.io/exec", extension: { audience: "shop" } }],
    },
    { exec: { apiVersion, command: "sh", args: ["-c", command], provideClusterInfo: true } },
  );
  const { spec } = JSON.parse(readFileSync(join(folder, "info"), "utf8"));

  // Kubernetes reserves that extension name for settings meant for the plugin, and hands over its
  // content as config when cluster information is asked for.
  expect(spec.cluster.config).toEqual({ audience: "shop" });
});

it("ends a login with the attempt that it is for, and begins none for a cluster that is disconnected", async () => {
  const path = join(folder, "pid");
  // The process id is written to another file and then moved into place, so that a reader never
  // finds the file empty. An empty text would become 0, which names the reader's own process group
  // and would look like a running program.
  const command = `echo $$ > ${path}.new; mv ${path}.new ${path}; sleep 60`;
  const exec = { apiVersion, command: "sh", args: ["-c", command] };
  const { main, fetch } = await start({ server: "http://127.0.0.1:1" }, { exec });
  const isRunning = () => {
    try {
      // Signal 0 does nothing but fail if there is no such process. A file that is not there yet
      // also ends up as false.
      return process.kill(Number(readFileSync(path, "utf8")), 0);
    } catch {
      return false;
    }
  };
  // The request hangs in the login, and is rejected once the cluster is disconnected. The empty
  // handler keeps that from failing the run.
  void fetch("/version").catch(() => {});
  await expect.poll(isRunning, { timeout: 5_000 }).toBe(true);

  await main.inject(requestClusterDeactivationInjectionToken)(clusterId);
  await expect.poll(isRunning).toBe(false);

  const ask = main.inject(fetchFromClusterInjectionToken, clusterId);
  // The status is checked before a login begins, so the same request now fails at once with this
  // message.
  await expect(ask("/version")).rejects.toThrow("The cluster is disconnected");
});

it("runs no plugin that needs a terminal, and says so", async () => {
  const exec = {
    apiVersion,
    command: "touch",
    args: [join(folder, "run")],
    interactiveMode: "Always",
  };
  const { status, body } = await ask({ server: "http://127.0.0.1:1" }, { exec });

  // The answer is a refused login with a reason, although nothing listens at the cluster's
  // address: the login is settled first.
  expect([status, body.message]).toEqual([401, expect.stringContaining("only in a terminal")]);
});

it("tells a refusal of a proxy as the proxy's", async () => {
  const { server, address } = await startServer(() => {});
  server.on("connect", (_, socket) => socket.end("HTTP/1.1 403 Forbidden\r\n\r\n"));
  const { status, body } = await ask({ server: "https://cluster.test", "proxy-url": address }, {});

  // The proxy's 403 is not passed on as a status, since it would look like a refusal by the
  // cluster.
  expect(status).toBe(502);
  expect(body.message).toContain("The proxy refuses the connection: 403 Forbidden");
});

it("leaves it to a SOCKS proxy to find the cluster", async () => {
  const asked: string[] = [];
  const proxy = createTcpServer(async (client) => {
    client.on("error", () => {});
    await once(client, "data");
    // The reply to a SOCKS5 greeting: version five, no authentication. Only after it does the
    // client say where it wants to go.
    client.write(Buffer.from([5, 0]));
    // The second message holds the target. A host name stands there as plain text, whereas a
    // resolved address would come as bare bytes.
    asked.push(String((await once(client, "data"))[0]));
    client.destroy();
  });
  await once(proxy.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void proxy.close());
  const { port } = proxy.address() as AddressInfo;
  // Names under .test are reserved and resolve nowhere, so looking this one up before asking the
  // proxy would fail.
  const server = "https://known-there-only.test";
  await ask({ server, "proxy-url": `socks5://127.0.0.1:${port}` }, {});

  expect(asked[0]).toContain("known-there-only.test");
});
