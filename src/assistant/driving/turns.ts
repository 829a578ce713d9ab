import { computed, observable, runInAction } from "mobx";
import type { AskAiConversation, AskAiFunctionCall } from "#core/ask-ai-functions/contracts.ts";
import type { DrivingTurn, DrivingTurns } from "./contracts.ts";

/** How long a driver keeps his turn while he thinks, in milliseconds. */
export const gracePeriod = 20_000;

export type Conclusion = Pick<AskAiFunctionCall, "conversation"> & {
  /** Nobody said so, the driver did, or the user stopped him. */
  readonly by: "quiet" | "tool" | "user";
  readonly message?: string | undefined;
};

type Turn = DrivingTurn & {
  readonly controller: AbortController;
  inFlight: number;
  graceTimer?: ReturnType<typeof setTimeout> | undefined;
};

type Waiting = AskAiFunctionCall & {
  readonly key: string;
  readonly takeTurn: (turn: Turn) => void;
  readonly refuse: (error: Error) => void;
};

const getDriverKey = ({ conversation, mcpClient }: AskAiFunctionCall) =>
  JSON.stringify(conversation ? ["conversation", conversation.id] : ["client", mcpClient?.id]);

/** Says how the user lets the driver go on, which the tool can tell him. */
const getStopError = ({ conversation }: AskAiFunctionCall) =>
  new Error(
    `The user stopped you from driving Ostrel. Don't try again by yourself. To let you go on, they turn ${
      conversation
        ? '"Allow AI to access UI" off and on again, on the toolbar of this conversation.'
        : '"Let AI tools see and drive Ostrel" off and on again, in the preferences under "External Tools".'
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
  const stoppedRuns = new Set<string>();

  const getRun = ({ conversation, mcpClient }: AskAiFunctionCall) =>
    JSON.stringify(
      conversation
        ? ["conversation", conversation.id, terminalSessionOf(conversation) ?? null]
        : ["mcp-connection", mcpClient?.id ?? null],
    );

  const begin = ({ conversation, mcpClient }: AskAiFunctionCall): Turn => {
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

  const end = (by: "quiet" | "tool", message?: string) =>
    runInAction(() => {
      const turn = current.get();
      clearTimeout(turn?.graceTimer);
      current.set(undefined);
      onEnd({ by, message, conversation: turn?.conversation });
      const [next] = queue;

      if (next) {
        const nextTurn = begin(next);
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
      clearTimeout(turn.graceTimer);

      return turn;
    }

    const { promise, resolve: takeTurn, reject: refuse } = Promise.withResolvers<Turn>();
    runInAction(() => queue.push({ ...call, key, takeTurn, refuse }));

    return promise;
  };

  const settle = (turn: Turn) => {
    turn.inFlight -= 1;

    if (turn.inFlight === 0 && current.get() === turn) {
      clearTimeout(turn.graceTimer);
      turn.graceTimer = setTimeout(() => {
        if (current.get() === turn) {
          end("quiet");
        }
      }, gracePeriod);
    }
  };

  return {
    run: async (call, action) => {
      if (stoppedRuns.has(getRun(call))) {
        throw getStopError(call);
      }

      const turn = await turnFor(call);
      const { signal } = turn.controller;
      turn.inFlight += 1;
      const stopped = Promise.withResolvers<never>();
      const refuse = () => stopped.reject(signal.reason);
      signal.addEventListener("abort", refuse);

      try {
        signal.throwIfAborted();

        return await Promise.race([action(signal), stopped.promise]);
      } finally {
        signal.removeEventListener("abort", refuse);
        settle(turn);
      }
    },

    stop: () =>
      runInAction(() => {
        const turn = current.get();

        for (const call of queue.splice(0)) {
          stoppedRuns.add(getRun(call));
          call.refuse(getStopError(call));
        }

        if (turn) {
          stoppedRuns.add(getRun(turn));
          clearTimeout(turn.graceTimer);
          current.set(undefined);
          turn.controller.abort(getStopError(turn));
          onEnd({ by: "user", conversation: turn.conversation });
        }
      }),

    conclude: (call, message) => {
      const turn = current.get();

      if (!turn) {
        onEnd({ by: "tool", message, conversation: call.conversation });
      } else if (turn.key === getDriverKey(call)) {
        end("tool", message);
      }
    },

    endWhileIdle: () => {
      if (current.get()?.inFlight === 0 && queue.length === 0) {
        end("quiet");
      }
    },

    isActing: () => queue.length > 0 || (current.get()?.inFlight ?? 0) > 0,
    allowAgain: (conversation) => {
      stoppedRuns.delete(getRun({ conversation }));
    },
    allowAllAgain: () => stoppedRuns.clear(),
    current: computed(() => current.get()),
    waiting: computed(() => new Set(queue.map(({ key }) => key)).size),
  };
};
