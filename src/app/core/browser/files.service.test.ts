import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { FilesService } from './files.service';
import { android, ios, setUpDevice, web } from './testing/device';

describe('FilesService', () => {
  const file = new Blob(['%PDF'], { type: 'application/pdf' });
  let downloads: string[];

  beforeEach(() => {
    downloads = [];
    URL.createObjectURL = () => 'blob:1';
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      downloads.push(this.download);
    });
  });
  afterEach(() => vi.restoreAllMocks());

  test('saves a file in the browser under its name', async () => {
    setUpDevice(web);
    expect(await TestBed.inject(FilesService).handleFileDownloadSuccess(file, 'f.pdf', true)).toBe('saved');
    expect(downloads).toEqual(['f.pdf']);
  });

  test('saves a file that could contain scripts instead of showing it in the browser', async () => {
    setUpDevice(web);
    const open = vi.spyOn(window, 'open');
    const invoice = new Blob(['<html xmlns="http://www.w3.org/1999/xhtml"><script/></html>'], { type: 'text/xml' });
    expect(await TestBed.inject(FilesService).handleFileDownloadSuccess(invoice, 'f.xml')).toBe('saved');
    expect(downloads).toEqual(['f.xml']);
    expect(open).not.toHaveBeenCalled();
  });

  test('shows a file in a window that cannot access the app, or downloads it if windows are blocked', async () => {
    setUpDevice(web);
    const page = { opener: window, location: { href: '' } };
    const open = vi.spyOn(window, 'open').mockReturnValue(page as unknown as Window);
    const files = TestBed.inject(FilesService);
    await files.handleFileDownloadSuccess(file, 'f.pdf');
    expect(page).toEqual({ opener: null, location: { href: 'blob:1' } });

    open.mockReturnValue(null);
    await files.handleFileDownloadSuccess(file, 'f.pdf');
    expect(downloads).toEqual(['download']);
  });

  test.each([
    ['shows a file on Android', android, false, true, 'shown', ['open']],
    ['saves a file on Android if no app can show it', android, false, false, 'saved', ['open', 'save']],
    ['saves a file on Android without showing it when asked to save it', android, true, true, 'saved', ['save']],
    ['shows a file on iOS even when asked to save it', ios, true, true, 'shown', ['open']],
    ['fails on iOS if the file cannot be shown', ios, false, false, 'failed', ['open']],
  ])('%s', async (_, device, isSaved, hasViewer, end, calls) => {
    const { openFile, saveDownload } = setUpDevice(device);
    const made: string[] = [];
    openFile.mockImplementation(async () => {
      made.push('open');
      if (!hasViewer) throw new Error('No viewer');
    });
    saveDownload.mockImplementation(async () => void made.push('save'));
    const handed = TestBed.inject(FilesService).handleFileDownloadSuccess(file, 'f.pdf', isSaved);
    expect(await handed.catch(() => 'failed')).toBe(end);
    expect(made).toEqual(calls);
  });

  test.each([
    ['JSON of the back end', { error: new Blob(['{"message":"No hay factura"}']) }, { message: 'No hay factura' }],
    ['HTML of another server', { error: new Blob(['<html>']) }, undefined],
    ['no answer', {}, undefined],
  ])('reads the reason for a failed download: %s', async (_, failure, reason) => {
    setUpDevice(web);
    expect(await TestBed.inject(FilesService).getErrorResponseBlob(failure)).toEqual(reason);
  });
});
