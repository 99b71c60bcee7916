import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { FilesService } from './files.service';
import { android, ios, setUpDevice, web } from './testing/device';

describe('Files', () => {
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

  test('are saved by the browser under their name', async () => {
    setUpDevice(web);
    expect(await TestBed.inject(FilesService).handleFileDownloadSuccess(file, 'f.pdf', true)).toBe('saved');
    expect(downloads).toEqual(['f.pdf']);
  });

  test('that a browser would run scripts of are saved, whatever was asked for', async () => {
    setUpDevice(web);
    const open = vi.spyOn(window, 'open');
    const invoice = new Blob(['<html xmlns="http://www.w3.org/1999/xhtml"><script/></html>'], { type: 'text/xml' });
    expect(await TestBed.inject(FilesService).handleFileDownloadSuccess(invoice, 'f.xml')).toBe('saved');
    expect(downloads).toEqual(['f.xml']);
    expect(open).not.toHaveBeenCalled();
  });

  test('are shown in a window that can not reach the app, or downloaded when windows are blocked', async () => {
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
    ['Android shows a file', android, false, true, 'shown', ['open']],
    ['Android saves it where nothing can show it', android, false, false, 'saved', ['open', 'save']],
    ['Android only saves it when asked to', android, true, true, 'saved', ['save']],
    ['iOS shows every file', ios, true, true, 'shown', ['open']],
    ['iOS has failed when it can not', ios, false, false, 'failed', ['open']],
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
    ['the back end', { error: new Blob(['{"message":"No hay factura"}']) }, { message: 'No hay factura' }],
    ['something on the way', { error: new Blob(['<html>']) }, undefined],
    ['nobody', {}, undefined],
  ])('that fail tell why: %s', async (_, failure, reason) => {
    setUpDevice(web);
    expect(await TestBed.inject(FilesService).getErrorResponseBlob(failure)).toEqual(reason);
  });
});
