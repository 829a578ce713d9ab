import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { TableParams } from "#ui/components/table/contracts.ts";

type Attachment = { readonly live: Reactive<readonly unknown[]> } | { readonly failed: true };

/** Names one table of a kind, with its rows and its selection. */
export const getDeclaredTableInstanceId = (kind: string, params: TableParams): string =>
  JSON.stringify([kind, ...params]);

/**
 * The rows of one table, for as long as somebody draws it. Several may do so, and each brings the rows that
 * it has subscribed to: those that came last count.
 */
export const declaredTableRowsInjectable = getInjectable({
  id: "declared-table-rows",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _instanceId: string) => {
    const attachments = observable.array<Attachment>([], { deep: false });

    const attach = (attachment: Attachment) => {
      runInAction(() => attachments.push(attachment));

      return () => runInAction(() => attachments.remove(attachment));
    };

    return {
      /** Nothing until they are there. */
      getRows: (): readonly unknown[] | undefined => {
        const last = attachments.at(-1);

        return last && "live" in last ? last.live.get() : undefined;
      },
      hasFailed: () => "failed" in (attachments.at(-1) ?? {}),
      attach: (live: Reactive<readonly unknown[]>) => attach({ live }),
      fail: () => attach({ failed: true }),
    };
  },
});
