/*
 * Exercises the two ways in which `lateComponent` recovers: from a lost connection that returns,
 * and from a host that fails to deliver the code. Each test calls the function in an injection
 * context, ticks so that its effect starts the load, and then waits for `onMissing` and the
 * signal. The mocks are shared, so they are reset before each test.
 */
import { TestBed } from '@angular/core/testing';
import { Component, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { beforeEach, expect, test, vi } from 'vitest';
import { NetworkInfo } from '@platform/device-info';
import { lateComponent } from './lazy-code';

@Component({ template: '' })
class Late {}

const changes = new Subject<void>();
const isOnline = vi.fn();
const load = vi.fn();
const onMissing = vi.fn();
const lost = new TypeError('Failed to fetch dynamically imported module');

beforeEach(() => {
  vi.resetAllMocks();
  // An empty `Response` has status 200, so the result of `canReachHost` depends on `isOnline`
  // alone.
  vi.stubGlobal('fetch', async () => new Response());
  TestBed.configureTestingModule({ providers: [{ provide: NetworkInfo, useValue: { changes, isOnline } }] });
});

test('a missing component is loaded when the connection is back', async () => {
  isOnline.mockReturnValue(false);
  load.mockRejectedValueOnce(lost).mockResolvedValue(Late);
  const type = TestBed.runInInjectionContext(() => lateComponent(load, () => true, onMissing));
  TestBed.tick();
  await vi.waitFor(() => expect(onMissing).toHaveBeenCalledOnce());
  expect(type()).toBeNull();
  isOnline.mockReturnValue(true);
  changes.next();
  await vi.waitFor(() => expect(type()).toBe(Late));
  expect(onMissing).toHaveBeenCalledOnce();
});

test('a component that was missing on the host is loaded again when it is next needed', async () => {
  isOnline.mockReturnValue(true);
  load.mockRejectedValue(lost);
  const isWanted = signal(true);
  const type = TestBed.runInInjectionContext(() => lateComponent(load, isWanted, onMissing));
  TestBed.tick();
  await vi.waitFor(() => expect(onMissing).toHaveBeenCalledWith(lost));
  load.mockResolvedValue(Late);
  // The effect runs again only when `isWanted` changes, so the value has to go to false and back,
  // with a tick for each step.
  for (const wanted of [false, true]) {
    isWanted.set(wanted);
    TestBed.tick();
  }
  await vi.waitFor(() => expect(type()).toBe(Late));
});
