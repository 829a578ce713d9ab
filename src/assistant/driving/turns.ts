/*
 * Gives the turn to one driver at a time and keeps the others in a queue. `run` refuses whoever
 * the user has stopped, gets a turn from `turnFor` and races the action against an abort. `settle`
 * then counts the call off and starts the grace timer once none is in flight. `end` passes the
 * turn on to the first in the queue, whereas `stop` empties the queue and remembers whom to
 * refuse.
 */
import { computed, observable, runInAction } from "mobx";
import { drivingSwitchLabel } from "#core/ai-tool-driving/contracts.ts";
import type { AskAiConversation, AskAiFunctionCall } from "#core/ask-ai-functions/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import type { DrivingTurn, DrivingTurns } from "./contracts.ts";

/** How long a driver keeps his turn while he thinks, in milliseconds. */
export const gracePeriod = 20_000;

export type Conclusion = Pick<AskAiFunctionCall, "conversation"> & {
  /** Nobody said so, the driver did, or the user stopped him. */
  readonly by: "quiet" | "tool" | "user";
  readonly message?: string | undefined;
};

/**
 * `inFlight` counts the calls that are running in this turn. The grace timer runs only while it is
 * 0.
 */
type Turn = DrivingTurn & {
  readonly controller: AbortController;
  inFlight: number;
  graceTimer?: ReturnType<typeof setTimeout> | undefined;
};

type Caller = Pick<AskAiFunctionCall, "conversation" | "mcpClient">;

type Waiting = Caller & {
  readonly key: string;
  readonly takeTurn: (turn: Turn) => void;
  readonly refuse: (error: Error) => void;
};

/**
 * Tells drivers apart within the queue. The conversation wins where a call has both, and the
 * leading word keeps a client from matching a conversation with the same id.
 */
const getDriverKey = ({ conversation, mcpClient }: Caller) =>
  JSON.stringify(conversation ? ["conversation", conversation.id] : ["client", mcpClient?.id]);

/** Says how the user lets the driver go on, which the tool can tell him. */
const getStopError = ({ conversation }: Caller) =>
  new Error(
    `The user stopped you from driving Ostrel. Don't try again by yourself. To let you go on, they ${
      conversation
        ? 'send you something here, or turn "Allow AI to access UI" off and on again, on the toolbar of this conversation.'
        : `turn "${drivingSwitchLabel}" off and on again, in the preferences under "External Tools".`
    }`,
  );

/** Lets one driver act at a time. The others wait until he has been quiet for a while, or says that he is done. */
export const createDrivingTurns = ({
  terminalSessionOf,
  onBegin,
  onEnd,
}: {
  readonly terminalSessionOf: (conversation: AskAiConversation) => string | undefined;
  readonly onBegin: () => void;
  readonly onEnd: (conclusion: Conclusion) => void;
}): DrivingTurns => {
  const current = observable.box<Turn | undefined>(undefined, { deep: false });
  const queue = observable.array<Waiting>([], { deep: false });
  // Holds the runs from `getRuns` as JSON. A conversation's run includes its terminal session, so
  // the same conversation with another session is not refused.
  const stoppedRuns = new Set<string>();

  /** An MCP client that connects anew is known by its name. */
  const getRuns = ({ conversation, mcpClient }: Caller) =>
    (conversation
      ? [["conversation", conversation.id, terminalSessionOf(conversation) ?? null]]
      : [
          ["mcp-connection", mcpClient?.id ?? null],
          ["mcp-client", mcpClient?.name ?? null],
        ]
    ).map((run) => JSON.stringify(run));

  const holdBack = (caller: Caller) => {
    for (const run of getRuns(caller)) {
      stoppedRuns.add(run);
    }
  };

  const begin = ({ conversation, mcpClient }: Caller): Turn => {
    onBegin();
    const turn = {
      begunAt: Date.now(),
      conversation,
      mcpClient,
      key: getDriverKey({ conversation, mcpClient }),
      controller: new AbortController(),
      inFlight: 0,
    };
    runInAction(() => current.set(turn));

    return turn;
  };

  // One action covers the end of a turn and the start of the next, so observers see no gap between
  // them. `onEnd` is told before `onBegin`.
  const end = (by: "quiet" | "tool", message?: string) =>
    runInAction(() => {
      const turn = current.get();
      clearTimeout(turn?.graceTimer);
      current.set(undefined);
      onEnd({ by, message, conversation: turn?.conversation });
      const [next] = queue;

      if (next) {
        const nextTurn = begin(next);
        // All waiting calls of the next driver go at once. From b1, c1, b2 the calls b1 and b2
        // take the turn, and c1 stays in the queue.
        const ofNextDriver = queue.filter(({ key }) => key === next.key);
        queue.replace(queue.filter(({ key }) => key !== next.key));

        for (const { takeTurn } of ofNextDriver) {
          takeTurn(nextTurn);
        }
      }
    });

  const turnFor = async (call: AskAiFunctionCall): Promise<Turn> => {
    const turn = current.get();
    const key = getDriverKey(call);

    if (!turn && queue.length === 0) {
      return begin(call);
    }

    if (turn?.key === key) {
      // Without this the timer could end the turn while the new call is on its way.
      clearTimeout(turn.graceTimer);

      return turn;
    }

    const { promise, resolve: takeTurn, reject: refuse } = Promise.withResolvers<Turn>();
    const { conversation, mcpClient, signal } = call;
    const waiting = { conversation, mcpClient, key, takeTurn, refuse };
    runInAction(() => queue.push(waiting));
    const stopListening =
      signal &&
      onAbort(signal, () => {
        // A cancelled call must leave the queue, or it would later be given a turn that nobody
        // uses.
        runInAction(() => queue.remove(waiting));
        refuse(signal.reason);
      });

    return promise.finally(() => stopListening?.());
  };

  const settle = (turn: Turn, signal: AbortSignal | undefined) => {
    turn.inFlight -= 1;

    // A call may end after its turn was taken away. Comparing by identity keeps it from starting a
    // timer for a turn that is over.
    if (turn.inFlight === 0 && current.get() === turn) {
      clearTimeout(turn.graceTimer);

      // Whoever has cancelled what he wanted does not go on with it.
      if (signal?.aborted) {
        end("quiet");

        return;
      }

      turn.graceTimer = setTimeout(() => {
        if (current.get() === turn) {
          end("quiet");
        }
      }, gracePeriod);
    }
  };

  const isActing = () => queue.length > 0 || (current.get()?.inFlight ?? 0) > 0;

  return {
    run: async (call, action) => {
      if (getRuns(call).some((run) => stoppedRuns.has(run))) {
        throw getStopError(call);
      }

      call.signal?.throwIfAborted();
      const turn = await turnFor(call);
      const signal = AbortSignal.any([
        turn.controller.signal,
        ...(call.signal ? [call.signal] : []),
      ]);
      turn.inFlight += 1;
      const stopped = Promise.withResolvers<never>();
      // The action may ignore its signal. Rejecting this promise ends the race at once all the
      // same.
      const refuse = () => stopped.reject(signal.reason);
      signal.addEventListener("abort", refuse);

      try {
        // The signal may have been aborted before the listener was added, and then no event would
        // come. Inside the `try`, the call is still counted off.
        signal.throwIfAborted();

        return await Promise.race([action(signal), stopped.promise]);
      } finally {
        signal.removeEventListener("abort", refuse);
        settle(turn, call.signal);
      }
    },

    stop: () =>
      runInAction(() => {
        const turn = current.get();

        // The queue is emptied before the turn ends, so nobody takes over after a stop.
        for (const call of queue.splice(0)) {
          holdBack(call);
          call.refuse(getStopError(call));
        }

        if (turn) {
          holdBack(turn);
          clearTimeout(turn.graceTimer);
          // Unset before the abort, so that calls which end because of it find another current
          // turn, or none, and `settle` does nothing more.
          current.set(undefined);
          turn.controller.abort(getStopError(turn));
          onEnd({ by: "user", conversation: turn.conversation });
        }
      }),

    conclude: (call, message) => {
      const turn = current.get();

      if (!turn) {
        // Without a turn the conclusion is still passed on. While another driver has the turn, it
        // is ignored.
        onEnd({ by: "tool", message, conversation: call.conversation });
      } else if (turn.key === getDriverKey(call)) {
        end("tool", message);
      }
    },

    leave: (caller) => {
      if (current.get()?.key === getDriverKey(caller)) {
        end("quiet");
      }
    },

    endWhileIdle: () => {
      if (current.get() && !isActing()) {
        end("quiet");
      }
    },

    isActing,
    allowAgain: (conversation) => {
      for (const run of getRuns({ conversation })) {
        stoppedRuns.delete(run);
      }
    },
    allowAllAgain: () => stoppedRuns.clear(),
    current: computed(() => current.get()),
    waiting: computed(() => new Set(queue.map(({ key }) => key)).size),
  };
};
