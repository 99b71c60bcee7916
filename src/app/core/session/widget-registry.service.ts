import { Injectable, inject } from '@angular/core';
import { SessionState } from './session-state';

/** Which dashboard widgets have loaded, and which have answered the running refresh: one refresh loads each once. */
@Injectable({ providedIn: 'root' })
export class WidgetRegistryService {
  private readonly updated = new Set<string>();
  private readonly loaded = new Set<string>();

  constructor() {
    inject(SessionState).onEnd(() => this.reset());
  }

  registerUpdateCall(name: string): void {
    this.updated.add(name);
  }

  isUpdateCallRegistered(name: string): boolean {
    return this.updated.has(name);
  }

  resetUpdateCallArray(): void {
    this.updated.clear();
  }

  componentLoadedInInit(name: string): void {
    this.loaded.add(name);
  }

  isComponentLoaded(name: string): boolean {
    return this.loaded.has(name);
  }

  /** Another account is shown: its widgets load anew. */
  reset(): void {
    this.updated.clear();
    this.loaded.clear();
  }
}
