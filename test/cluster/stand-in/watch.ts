/*
 * Turns the changes of one collection in the store into a Kubernetes watch stream. A watch from
 * version 0 first gets the matching objects as they are, others only what changed after the
 * version they name. The subscription and both timers live until the response closes, which ends
 * them together.
 */
import type { ServerResponse } from "node:http";
import { writeObject } from "./answers.ts";
import { getApiVersion, type Resource } from "./kinds.ts";
import { Refusal } from "./refusal.ts";
import type { Change, Store, StoredObject } from "./store.ts";

const bookmarkInterval = 60_000;

type Watch = {
  readonly resource: Resource;
  readonly matches: (object: StoredObject) => boolean;
  readonly parameters: URLSearchParams;
  readonly response: ServerResponse;
};

/** Answers with one event a line, until the client leaves or its time is over. */
export const answerWatch = (store: Store, { resource, matches, parameters, response }: Watch) => {
  const write = (type: string, object: string) =>
    response.write(`{"type":"${type}","object":${object}}\n`);

  const since = parameters.get("resourceVersion") || "0";
  const allowsBookmarks = parameters.get("allowWatchBookmarks") === "true";

  const tell = ({ type, object, previous }: Change) => {
    // What counts is whether the watcher could see the object, not what happened in the store.
    // With a selector for `app=a`, an update from `app=a` to `app=b` gives `wasThere` without
    // `isThere`, so the watcher hears DELETED.
    const isThere = type !== "DELETED" && matches(object);
    const wasThere = previous !== undefined && matches(previous);

    if (isThere) {
      write(wasThere ? "MODIFIED" : "ADDED", writeObject(resource, object));
    } else if (wasThere) {
      write("DELETED", writeObject(resource, object));
    }
  };

  const writeBookmark = () => {
    write(
      "BOOKMARK",
      JSON.stringify({
        kind: resource.kind,
        apiVersion: getApiVersion(resource),
        metadata: { resourceVersion: String(store.getVersion()), creationTimestamp: null },
      }),
    );
  };

  response.writeHead(200, { "content-type": "application/json" });
  response.flushHeaders();

  if (since === "0") {
    for (const object of store.list(resource.collection)) {
      if (matches(object)) {
        write("ADDED", writeObject(resource, object));
      }
    }
  }

  const stop = store.watch(
    resource.collection,
    since === "0" ? store.getVersion() : Number(since),
    tell,
  );

  // Status 200 has gone out already, so the refusal can only follow as an event in the stream.
  if (!stop) {
    const { status } = new Refusal(
      410,
      "Expired",
      `too old resource version: ${since} (${store.getVersion()})`,
    );
    write("ERROR", JSON.stringify(status));
    response.end();

    return;
  }

  const bookmarks = allowsBookmarks ? setInterval(writeBookmark, bookmarkInterval) : undefined;
  // A missing or zero `timeoutSeconds` gives 0 here, and so a random time between 1800 and 3600
  // seconds.
  const seconds = Number(parameters.get("timeoutSeconds")) || 1_800 + Math.random() * 1_800;
  const end = setTimeout(() => {
    if (allowsBookmarks) {
      writeBookmark();
    }

    response.end();
  }, seconds * 1_000);

  response.once("close", () => {
    stop();
    clearInterval(bookmarks);
    clearTimeout(end);
  });
};
