import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { FileStore } from '@platform/file-store';
import { InAppBrowser, SystemBrowserSheet } from '@platform/browsers';
import { PhotoAlbum } from '@platform/photo-album';
import { KeyValueStore } from '@platform/key-value-store';
import { Subject } from 'rxjs';
import { vi } from 'vitest';
import { SETTINGS, Settings } from '../../settings';

export const web = { isBrowserBuild: 'true', platformBuild: 'web' } as const;
export const android = { isBrowserBuild: 'false', platformBuild: 'android' } as const;
export const ios = { isBrowserBuild: 'false', platformBuild: 'ios' } as const;

/** Configures a device whose browser and file store only record their calls. */
export function setUpDevice(settings: Partial<Settings>) {
  const loadStart = new Subject<string>();
  const device = {
    loadStart,
    close: vi.fn(),
    open: vi.fn(() => ({ loadStart, close: device.close })),
    saveDownload: vi.fn(async () => undefined),
    openFile: vi.fn(async () => undefined),
    records: new Map<string, unknown>(),
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: SETTINGS, useValue: { countryCode: 'PA', PROCESSOR_ORIGINS: [], ...settings } },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
      { provide: InAppBrowser, useValue: { open: device.open } },
      { provide: SystemBrowserSheet, useValue: {} },
      { provide: PhotoAlbum, useValue: { save: vi.fn() } },
      { provide: FileStore, useValue: { saveDownload: device.saveDownload, open: device.openFile } },
      { provide: KeyValueStore, useValue: { get: async (key: string) => device.records.get(key) } },
    ],
  });
  return device;
}
