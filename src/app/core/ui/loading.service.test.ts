/*
 * Drives `LoadingService` with a fake `OverlaysService` whose spinners change state under the
 * control of the tests. Each spinner that `create` makes is added to `spinners`, so `states()`
 * lists the overlays in order of creation. Opening stops at `presenting` until `finishPresenting`
 * is called, by `present` for all spinners or directly in tests with fake timers. Those tests
 * advance the clock past the service's delays, and return to real timers before their assertions.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { LoadingService } from './loading.service';
import { OverlaysService } from './overlays.service';

/** Fake of the framework's spinner. Like the real one, it ignores `dismiss` until `present` has finished. */
class FakeSpinner {
  message?: string;
  state: 'created' | 'presenting' | 'shown' | 'gone' = 'created';
  finishPresenting: () => void = () => undefined;

  async present(): Promise<void> {
    this.state = 'presenting';
    await new Promise<void>((resolve) => (this.finishPresenting = resolve));
    this.state = 'shown';
  }

  async dismiss(): Promise<boolean> {
    if (this.state !== 'shown') return false;
    this.state = 'gone';
    return true;
  }

  remove(): void {
    this.state = 'gone';
  }
}

describe('The loading overlay', () => {
  let spinners: FakeSpinner[];
  let create: ReturnType<typeof vi.fn>;
  let loading: LoadingService;
  const states = () => spinners.map((spinner) => spinner.state);
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  // Waits first, because the service presents a spinner only after the promise of `create` has
  // resolved. The second wait lets the service note that the spinner is shown.
  const present = async () => {
    await settle();
    spinners.forEach((spinner) => spinner.finishPresenting());
    await settle();
  };

  beforeEach(() => {
    spinners = [];
    create = vi.fn(async () => {
      const spinner = new FakeSpinner();
      spinners.push(spinner);
      return spinner;
    });
    TestBed.configureTestingModule({ providers: [{ provide: OverlaysService, useValue: { loading: create } }] });
    loading = TestBed.inject(LoadingService);
  });

  test('stays open until the last of several callers has released it', async () => {
    loading.showLoading('menu-1');
    loading.showLoading('menu-2');
    await present();
    loading.hideLoading();
    await settle();
    expect(states()).toEqual(['shown']);

    loading.hideLoading();
    // This surplus release is ignored at a count of 0. Otherwise the count would be -1, and the
    // next `showLoading` would bring it to 0 instead of 1.
    loading.hideLoading();
    await vi.waitFor(() => expect(states()).toEqual(['gone']));

    loading.showLoading();
    expect(loading.isLoading()).toBe(true);
    expect(create.mock.calls.map(([options]) => options.cssClass)).toEqual(['menu-1 generic-loader', 'generic-loader']);
  });

  test.each([
    ['returns the focus to the page', '', 'send'],
    ['leaves the focus to a dialog that opens while it closes', '<ion-alert></ion-alert>', ''],
  ])('%s', async (_, dialog, focused) => {
    document.body.innerHTML = '<button id="send"></button>';
    document.getElementById('send')?.focus();
    loading.showLoading();
    await present();
    expect(document.activeElement).toBe(document.body);
    document.body.insertAdjacentHTML('beforeend', dialog);
    loading.hideLoading();
    await vi.waitFor(() => expect(states()).toEqual(['gone']));
    // The fake is `gone` before its `dismiss` resolves, and the service returns the focus only
    // after that.
    await settle();
    expect(document.activeElement?.id).toBe(focused);
    document.body.innerHTML = '';
  });

  test('closes even if its opening animation never finishes', async () => {
    vi.useFakeTimers();
    loading.showLoading();
    // Lets the spinner be created and stop at `presenting`. The service then keeps waiting to call
    // `dismiss`, and only its limit of 1000 ms removes the element.
    await vi.advanceTimersByTimeAsync(0);
    loading.hideLoading();
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    expect(states()).toEqual(['gone']);
  });

  test('is reused for work that follows at once, without a flicker or the old message', async () => {
    vi.useFakeTimers();
    const work = loading.during('a-1', () => new Promise((done) => setTimeout(done, 7000)), 'Espera');
    await vi.advanceTimersByTimeAsync(1);
    spinners[0].finishPresenting();
    await vi.advanceTimersByTimeAsync(7000);
    await work;
    // The work ended at 7000 ms, so the overlay would close at 7150. This call comes at 7001,
    // cancels the closing and clears the message that was set at 6000.
    loading.showLoading();
    await vi.advanceTimersByTimeAsync(1000);
    vi.useRealTimers();
    expect([states(), spinners[0].message]).toEqual([['shown'], '']);
  });

  test('never appears if it is released before it exists', async () => {
    loading.showLoading();
    // Closes at once, without the delay of 150 ms, because the spinner isn't shown yet. When it
    // arrives, it is removed instead of presented.
    loading.hideLoading();
    await settle();
    expect(states()).toEqual(['gone']);
  });

  test('closes after its opening animation if it was released meanwhile, and leaves a later overlay open', async () => {
    loading.showLoading();
    await settle();
    // The service drops a spinner that is still opening right away, so the next call creates a
    // second one instead of reusing it.
    loading.hideLoading();
    loading.showLoading();
    await settle();
    expect(states()).toEqual(['presenting', 'presenting']);

    await present();
    expect(states()).toEqual(['gone', 'shown']);
  });

  test('hides while another screen replaces the app, and returns for work that still runs', async () => {
    loading.showLoading();
    await present();
    loading.setHidden(true);
    // Raises the count to 2 although nothing appears, so the single release below leaves 1 and the
    // overlay returns.
    loading.showLoading();
    await settle();
    expect([states(), loading.isLoading()]).toEqual([['gone'], true]);
    loading.hideLoading();
    loading.setHidden(false);
    await present();
    expect(states()).toEqual(['gone', 'shown']);
  });

  test("lets work run when the overlay can't be created", async () => {
    create.mockRejectedValue(new Error('offline'));
    await expect(loading.during('a-1', async () => 'done')).resolves.toBe('done');
  });

  test('shows its message only during a long wait', async () => {
    vi.useFakeTimers();
    const workFor = (time: number) =>
      loading.during('a-1', () => new Promise((done) => setTimeout(done, time)), 'Espera');
    for (const time of [3000, 10_000]) {
      const work = workFor(time);
      await vi.advanceTimersByTimeAsync(1);
      spinners.at(-1)?.finishPresenting();
      await vi.advanceTimersByTimeAsync(time);
      await work;
      // Outlasts the closing delay, so that the second run gets a spinner of its own. Only the
      // work of 10,000 ms passes the 6000 ms after which the message is set.
      await vi.advanceTimersByTimeAsync(1000);
    }
    vi.useRealTimers();
    expect(spinners.map(({ message }) => message)).toEqual([undefined, 'Espera']);
  });

  test('covers work while it runs, and closes when the work fails', async () => {
    const seen: boolean[] = [];
    // Throws at once instead of returning a rejected promise. The overlay is still released,
    // because `during` calls the work inside its `try`.
    const work = () => {
      seen.push(loading.isLoading());
      throw new Error('no');
    };
    await expect(loading.during('a-1', work)).rejects.toThrow('no');
    expect([...seen, loading.isLoading()]).toEqual([true, false]);
  });
});
